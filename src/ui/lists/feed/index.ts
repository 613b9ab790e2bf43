/** Rows of money and what goes with them. */
export { ActivityItemCell, ActivityItemRow, type ActivityItemRowProps } from './activity-item-row';
export {
  ExpenseFeedCell,
  type ExpenseFeedCellProps,
  ExpenseRow,
  type ExpenseRowProps,
  type FeedSelection,
  feedRowState,
} from './expense-row';
export { ExpenseTile } from './expense-tile';
export { Meta } from './meta';
export { SelectMark } from './select-mark';
export { DottedRule, ExpenseDivider, Separator } from './separators';
export { useExpenseFilter, useExpenseSort, useFilterPool } from './use-expense-view';
