import type * as phone from './use-inter';

/** The page itself asks for the typeface, long before the program runs: nothing waits for it. */
export const useInter: typeof phone.useInter = () => true;
