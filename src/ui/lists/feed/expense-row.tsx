import { type ExpenseItemContext, expenseItem } from '@/money/activity-item';
import type { FeedRow } from '@/money/expense-sort';
import type { ExpenseRecord } from '@/money/records';
import { ActivityItemRow, type ActivityItemRowProps } from './activity-item-row';
import { ExpenseDivider } from './separators';

type HouseContext = Omit<ExpenseItemContext, 'groupType'>;

type ExpenseRowProps = HouseContext &
  Pick<ActivityItemRowProps, 'dimmed' | 'selecting' | 'selected' | 'ground' | 'onPress' | 'onLongPress'> & {
    expense: ExpenseRecord;
  };

/** An expense of a house. It is faded only when told to be, whether or not it is settled. */
function ExpenseRow({ expense, dimmed = false, ...props }: ExpenseRowProps) {
  const { selecting, selected, ground, onPress, onLongPress, ...context } = props;
  return (
    <ActivityItemRow
      item={expenseItem(expense, context)}
      dimmed={dimmed}
      selecting={selecting}
      selected={selected}
      ground={ground}
      onPress={onPress}
      onLongPress={onLongPress}
    />
  );
}

/** With `selectedIds`, even none, the feed is one to choose from. */
export type FeedSelection = {
  selectedIds?: ReadonlySet<string>;
  /** Expenses that may not be chosen. */
  unselectableIds?: ReadonlySet<string>;
};

function feedRowState(
  expense: Pick<ExpenseRecord, 'id' | 'settlement_id'>,
  { selectedIds, unselectableIds }: FeedSelection = {},
): { selecting: boolean; selected: boolean; dimmed: boolean } {
  const choosing = selectedIds !== undefined;
  const barred = choosing && !!unselectableIds?.has(expense.id);
  return {
    selecting: choosing && !barred,
    selected: !!selectedIds?.has(expense.id),
    dimmed: !!expense.settlement_id || barred,
  };
}

type ExpenseFeedCellProps = HouseContext & {
  row: FeedRow;
  ground?: string;
  onPress: (expenseId: string) => void;
  onLongPress?: (expenseId: string) => void;
  selection?: FeedSelection;
};

/** An expense in the feed of its house, with the line above it. */
export function ExpenseFeedCell({
  row: { expense, separator },
  onPress,
  onLongPress,
  selection,
  ...props
}: ExpenseFeedCellProps) {
  return (
    <>
      {separator && <ExpenseDivider />}
      <ExpenseRow
        {...props}
        {...feedRowState(expense, selection)}
        expense={expense}
        onPress={() => onPress(expense.id)}
        onLongPress={onLongPress && (() => onLongPress(expense.id))}
      />
    </>
  );
}
