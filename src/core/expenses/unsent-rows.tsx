import { type ExpenseItemContext, pendingExpenseItem } from '@/money/activity-item';
import { ActivityItemCell, ExpenseDivider } from '@/ui/lists/feed';
import type { QueueItem } from './queue-items';

type UnsentRowsProps = {
  pending: readonly QueueItem[];
  /** How the expenses of their group read. */
  context: ExpenseItemContext;
  /** Other expenses stand below. */
  followed: boolean;
  /** The colour behind the rows. */
  ground?: string;
};

/** Queued expenses that go out once there is a network, above those that are stored. */
export function UnsentRows({ pending, context, followed, ground }: UnsentRowsProps) {
  return (
    <>
      {pending.map((save, index) => (
        <ActivityItemCell
          key={save.id}
          item={{ ...pendingExpenseItem(save, context), separator: index > 0 ? 'hairline' : null }}
          ground={ground}
        />
      ))}
      {pending.length > 0 && followed && <ExpenseDivider />}
    </>
  );
}
