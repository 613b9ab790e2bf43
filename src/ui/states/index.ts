/** How a load or a draft stands, around a screen's content. */
export { DraftRestored } from './draft-restored';
export { HouseRefreshIndicator } from './house-refresh-indicator';
export { PageProblem } from './page-problem';
export { AppRefreshControl, HouseRefreshControl } from './refresh-control';
export { RetryBanner } from './retry-banner';
