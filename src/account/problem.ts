/** What went wrong last on a page, for its banner. */
export type Problem = { message: string; retry?: () => void };
