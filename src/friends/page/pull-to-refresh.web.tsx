/** Browsers reload a page themselves; a button would lie on the newest lines. */
export const pullToRefresh = () => undefined;
