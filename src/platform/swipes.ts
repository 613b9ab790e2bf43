/** Whether pages turn by swiping: always on a phone. */
export const useSwipes = (): boolean => true;
