/** Rows of money and what goes with them. */
export { ActivityItemCell, ActivityItemRow } from './activity-item-row';
export { ExpenseFeedCell, type FeedSelection } from './expense-row';
export { ExpenseDivider } from './separators';
export { useExpenseFilter, useExpenseSort, useFilterPool } from './use-expense-view';
