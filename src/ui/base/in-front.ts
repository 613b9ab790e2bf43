import { createContext } from 'react';

/** Whether the screen around is the one in front: what moves by itself rests on those behind and beside it. */
export const InFrontContext = createContext(true);
