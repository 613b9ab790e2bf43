import { categoryInfo, type GroupType } from '@/money/categories';
import { weekdayAndDate } from '@/money/dates';
import type { FriendSplitDetail, FriendSplitShare } from '@/money/friend-split';
import { toDollars } from '@/money/money';
import type { NameOf } from '@/money/person-labels';
import { momentOf, timeLabel } from '@/money/purchase-moment';
import type { ExpenseRecord, FriendSplitRecord } from '@/money/records';
import { splitLabelOf, splitReceiptLabel } from './split-labels';

/** How many people the copy that goes out to others names. */
export const SHARE_PEOPLE_CAP = 6;

/** What stands on one printed receipt. Amounts are in currency units. */
export type ReceiptModel = {
  id: string;
  heading: string;
  dateLine: string;
  title: string;
  subtitle: string;
  amount: number;
  /** How the bill was split. */
  splitLabel: string;
  lines: ReceiptPersonLine[];
  /** How many people the cap left off. */
  more: number;
  code: string;
};

export type ReceiptPersonLine = { id: string; name: string; amount: number };

/** One receipt as the viewer sees it, and as it goes out to others: with everybody's name, the viewer's too. */
export type ReceiptPair = { screen: ReceiptModel; share: ReceiptModel };

type ExpenseOptions = { groupType: GroupType; nameOf: NameOf; me?: string | null; capped?: boolean };

export function buildReceipt(
  expense: ExpenseRecord,
  { groupType, nameOf, me, capped = false }: ExpenseOptions,
): ReceiptModel {
  const { id, paid_by, expense_date: day } = expense;
  const isMe = (userId: string) => Boolean(me) && userId === me;
  const payer = `Paid by ${isMe(paid_by) ? 'you' : nameOf(paid_by)}`;
  const hasCategory = groupType === 'house' || Boolean(expense.category);
  const people = (expense.expense_splits ?? []).map(({ user_id, amount }) => ({
    id: user_id,
    name: isMe(user_id) ? 'You' : nameOf(user_id),
    amount: Number(amount),
  }));
  return {
    id,
    heading: 'Expense receipt',
    dateLine: receiptDateLine(day, expense.purchased_at),
    title: expense.description,
    subtitle: hasCategory ? `${categoryInfo(expense.category, groupType).label} · ${payer}` : payer,
    amount: Number(expense.amount),
    splitLabel: splitLabelOf(expense),
    ...shownPeople(people, capped),
    code: receiptCode(id, day),
  };
}

type SplitOptions = { nameOf?: (share: FriendSplitShare) => string; capped?: boolean };

/** The receipt of a bill that was split with friends. */
export function buildSplitReceipt(
  split: Pick<FriendSplitRecord, 'id' | 'description' | 'spent_on'>,
  reading: Pick<FriendSplitDetail, 'totalCents' | 'mode' | 'shares' | 'items'>,
  { nameOf = ({ name }) => name, capped = false }: SplitOptions = {},
): ReceiptModel {
  const payer = reading.shares.find(({ paid }) => paid);
  const payerName = payer && nameOf(payer);
  const people = reading.shares
    .filter(({ cents, paid }) => cents > 0 || !paid)
    .map((share) => ({
      id: share.friendId ?? share.userId ?? 'me',
      name: nameOf(share),
      amount: toDollars(share.cents),
    }));
  return {
    id: split.id,
    heading: 'Split receipt',
    dateLine: receiptDateLine(split.spent_on),
    title: split.description,
    subtitle: payerName ? `Paid by ${payerName === 'You' ? 'you' : payerName}` : '',
    amount: toDollars(reading.totalCents),
    splitLabel: splitReceiptLabel(reading),
    ...shownPeople(people, capped),
    code: receiptCode(split.id, split.spent_on),
  };
}

function shownPeople(people: ReceiptPersonLine[], capped: boolean): Pick<ReceiptModel, 'lines' | 'more'> {
  const lines = capped ? people.slice(0, SHARE_PEOPLE_CAP) : people;
  return { lines, more: people.length - lines.length };
}

/** "Sun 5 Jan 2025 · 6:05 pm", the same on every phone; without the time when it is not known. */
export function receiptDateLine(day: string, purchasedAt?: string | null): string {
  const line = `${weekdayAndDate(day)} ${day.slice(0, 4)}`;
  const { time } = momentOf(day, purchasedAt);
  return time ? `${line} · ${timeLabel(time)}` : line;
}

/** "HVI · 3F9 · 0501" */
export function receiptCode(id: string, day: string): string {
  const [, month = '', date = ''] = day.split('-');
  const letters = id.replaceAll('-', '').toUpperCase();
  // An id of version 7 begins with the time, and so for years with the same letters.
  const mark = letters[12] === '7' ? letters.slice(-3) : letters.slice(0, 3);
  return `HVI · ${mark} · ${date}${month}`;
}
