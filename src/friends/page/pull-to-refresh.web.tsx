export const CAN_PULL: boolean = false;

/** The usual button would lie on the newest lines, and in the header it would take the name's room. */
export const pullToRefresh = () => undefined;
