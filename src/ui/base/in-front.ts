import { createContext } from 'react';

/** Whether the screen around is the one in front: what moves by itself rests on those behind and beside it. */
export const InFrontContext = createContext(true);

/** Whether the screen around is in sight: sheets at most lie before it. On phones only. */
export const InSightContext = createContext(true);
