import type * as phone from './pull-to-refresh';

/** Browsers can't pull a page, and the usual button would lie on the newest lines: it stands in the header. */
export const pullToRefresh = () => undefined;

export const refreshActions: typeof phone.refreshActions = ({ refreshing, onRefresh }) =>
  onRefresh ? [{ icon: 'refresh-outline', label: 'Refresh', onPress: onRefresh, disabled: refreshing }] : [];
