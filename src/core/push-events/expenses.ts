import { usualAlertCents } from '../../money/big-spend.ts';
import { listedInShort, plural, sentence } from '../../money/text.ts';
import type { Change } from './events.ts';
import { type Currency, type Id, notification, type RenderedPush, reachesSomebody } from './notification.ts';
import { called, money, type Name, resplitReason } from './words.ts';

export const isBigSpend = (amount: number, limitCents: number) => Math.round(amount * 100) >= limitCents;

const CHANGE_LABELS: Record<string, string> = {
  payer: 'paid by',
  participants: 'shared between',
  split_mode: 'split',
  shares: 'split',
  item_owner: 'item',
  item_units: 'item',
  item_added: 'item added',
  item_removed: 'item removed',
  item_price: 'item price',
  billing_period: 'billing period',
  resplit: 'split',
};

/** "amount and paid by", "amount, paid by and 2 more". */
export function changeSummary(changes: Change[]): string {
  const fields = new Set(changes.map(({ field }) => CHANGE_LABELS[field] ?? field));
  return listedInShort([...fields]) || 'some details';
}

export const receiptPathInGroup = (groupId: string, path: unknown): boolean =>
  !!groupId && typeof path === 'string' && path.startsWith(`${groupId}/`) && !/\.\.|\/\//.test(path);

type ExpenseCreated = Currency & {
  id: string;
  actorName: Name;
  /** Whoever added it need not have paid it. */
  payerId: string;
  payerName: Name;
  description: string;
  amount: number;
  splitUserIds: string[];
  /** `alertCents` is the trip's own limit, if it has one. */
  trip?: { name: string; alertCents: number | null; memberIds: string[] } | null;
};

export function renderExpenseCreated(input: ExpenseCreated, actor: Id): RenderedPush[] {
  const { trip, description, payerId } = input;
  const who = called(input.actorName);
  const amount = money(input.amount, input.currency);
  const tell = (title: string, body: string, people: string[]) =>
    notification('expense.created', actor, title, body, `/expense-view/${input.id}`, people);
  if (trip && isBigSpend(input.amount, trip.alertCents ?? usualAlertCents(input.currency))) {
    const title = `Big spend on ${trip.name}: ${amount}`;
    const payer = trip.memberIds.filter((id) => id === payerId);
    const others = trip.memberIds.filter((id) => id !== payerId);
    return [
      tell(title, sentence(`${who} says you paid for ${description}`), payer),
      tell(title, sentence(`${called(input.payerName)} paid for ${description}`), others),
    ].filter(reachesSomebody);
  }
  const title = trip ? `${who} added to ${trip.name}` : `${who} added an expense`;
  return [tell(title, `${description} — ${amount}`, input.splitUserIds)].filter(reachesSomebody);
}

/** What somebody has to do with an expense, in cents: their share, and all of it where they paid. */
type PartInExpense = { share: number | null; paid: number | null };

type ExpenseChanged = Currency & {
  expenseId: string;
  expenseDescription: string;
  /** Of everybody whose part isn't what they last heard of; the actor is the last who changed it. */
  changes: {
    readerId: string;
    historyId: string;
    actorId: string;
    actorName: Name;
    was: PartInExpense;
    is: PartInExpense;
  }[];
};

export function renderExpenseChanged(input: ExpenseChanged): RenderedPush[] {
  return input.changes.map(({ readerId, historyId, actorId, actorName, was, is }) => {
    const who = called(actorName);
    const body = changeLine(who, input.expenseDescription, was, is, input.currency);
    const path = `/expense-view/${input.expenseId}?history=${historyId}`;
    const title = `${who} changed an expense`;
    return { ...notification('expense.changed', actorId, title, body, path, [readerId]), actorId };
  });
}

function changeLine(
  who: string,
  expense: string,
  was: PartInExpense,
  is: PartInExpense,
  currency: Currency['currency'],
): string {
  const cents = (value: number) => money(value / 100, currency);
  const words: string[] = [];
  if (was.share === null && is.share !== null) words.push(`added you to ${expense}: ${cents(is.share)}`);
  else if (was.share !== null && is.share === null) {
    words.push(`took you off ${expense}: your share was ${cents(was.share)}`);
  } else if (was.share !== is.share) {
    words.push(`edited ${expense}: your share ${cents(was.share!)} → ${cents(is.share!)}`);
  }
  const more = (text: string) => words.push(words.length ? text : `edited ${expense}: ${text}`);
  if (was.paid === null && is.paid !== null) more(`now down as paid by you (${cents(is.paid)})`);
  else if (was.paid !== null && is.paid === null) more('no longer down as paid by you');
  else if (was.paid !== is.paid && !words.length) more(`total ${cents(was.paid!)} → ${cents(is.paid!)}`);
  return `${who} ${words.join(', ')}`;
}

type ExpenseCategory = {
  actorName: Name;
  from: string;
  to: string;
  expenseDescription: string;
  expenseId: string;
  payerId: string;
};

export function renderExpenseCategory(input: ExpenseCategory, actor: Id): RenderedPush {
  const title = `${called(input.actorName)} updated the category from ${input.from} to ${input.to}`;
  const path = `/expense-view/${input.expenseId}`;
  return notification('expense.category', actor, title, `“${input.expenseDescription}”`, path, [
    input.payerId,
  ]);
}

type ExpenseResplit = Currency & {
  /** Whose days away caused it. */
  subjectId: string;
  subjectName: Name;
  groupPath: string;
  /** Whose share has changed: in all these bills, in cents, before and now. The actor is the last who split them. */
  changes: {
    userId: string;
    actorId: string;
    was: number;
    is: number;
    bills: { id: string; description: string }[];
    awayDays: number | null;
  }[];
};

export function renderExpenseResplit(input: ExpenseResplit): RenderedPush[] {
  const cents = (value: number) => money(value / 100, input.currency);
  return input.changes.map(({ userId, actorId, was, is, bills, awayDays }) => {
    const [bill, ...more] = bills;
    const [what, path] = more.length
      ? [plural(bills.length, 'bill'), input.groupPath]
      : [bill!.description, `/expense-view/${bill!.id}`];
    const reason = resplitReason(input.subjectName, awayDays, userId === input.subjectId);
    const share = `our share ${cents(was)} → ${cents(is)}`;
    const body = reason ? `${reason}, y${share}` : `Y${share}`;
    return {
      ...notification('expense.resplit', actorId, `${what} re-split`, body, path, [userId]),
      actorId,
    };
  });
}

// Requests to change or delete somebody else's expense

type Request = {
  isDelete: boolean;
  expenseDescription: string;
  expenseId: string;
  editId: string;
  groupId?: Id;
};

const requestPath = ({ expenseId, editId, groupId }: Request) =>
  `/expense/${expenseId}?edit=${editId}${groupId ? `&group=${groupId}` : ''}`;

type EditRequested = Request & { actorName: Name; changes: Change[]; approverIds: string[] };

export function renderEditRequested(input: EditRequested, actor: Id): RenderedPush {
  const title = `${called(input.actorName)} wants to ${input.isDelete ? 'delete' : 'change'} an expense`;
  const body = input.isDelete
    ? `“${input.expenseDescription}” is deleted only if you approve.`
    : `“${input.expenseDescription}” — ${changeSummary(input.changes)}. You can approve or decline it.`;
  return notification('edit.requested', actor, title, body, requestPath(input), input.approverIds);
}

type EditResolved = Request & {
  /** How many of their requests a settle-up came before. */
  expired?: number | null;
  groupPath: string;
  approved?: boolean | null;
  actorName?: Name;
  proposerId: string;
};

export function renderEditResolved(input: EditResolved, actor: Id): RenderedPush {
  const { isDelete, expenseDescription } = input;
  const path = requestPath(input);
  if (input.expired && input.expired > 1) {
    const title = `${input.expired} of your requests expired`;
    const body = 'The expenses were settled up before anyone answered, so they stay as they were.';
    return notification('edit.resolved', null, title, body, input.groupPath, [input.proposerId]);
  }
  if (input.expired) {
    const title = isDelete ? 'Your request to delete expired' : 'Your change request expired';
    const body = `“${expenseDescription}” was settled up before anyone answered, so it stays as it was.`;
    // Nobody has answered: whoever settled up hears of their own request too.
    return notification('edit.resolved', null, title, body, path, [input.proposerId]);
  }
  const answer = input.approved === true ? 'approved' : 'declined';
  const title = `Your ${isDelete ? 'request to delete' : 'change'} was ${answer}`;
  const asked = isDelete ? 'request to delete' : 'change to';
  const body = `${called(input.actorName)} ${answer} your ${asked} “${expenseDescription}”.`;
  return notification('edit.resolved', actor, title, body, path, [input.proposerId]);
}

type DeleteApproved = {
  approverName: Name;
  expenseDescription: string;
  groupPath: string;
  proposerId: string;
};

export function renderDeleteApproved(input: DeleteApproved, actor: Id): RenderedPush {
  const title = `${called(input.approverName)} deleted “${input.expenseDescription}” you asked about`;
  const body = 'It’s gone from the ledger for everyone.';
  return notification('edit.resolved', actor, title, body, input.groupPath, [input.proposerId]);
}

type RequestClosed = {
  deleterName: Name;
  deleterId: Id;
  isDelete: boolean;
  expenseDescription: string;
  groupPath: string;
  proposerId: string;
};

export function renderRequestClosed(input: RequestClosed, actor: Id): RenderedPush {
  const title = input.isDelete ? 'Your request to delete closed' : 'Your change request closed';
  const deleter = called(input.deleterName);
  const body = `${deleter} deleted “${input.expenseDescription}” before anyone answered, so your request was closed.`;
  const recipients = input.proposerId === input.deleterId ? [] : [input.proposerId];
  return notification('edit.resolved', actor, title, body, input.groupPath, recipients);
}

// Somebody who joined late and is to share in what was spent before

type LateJoin = { joinerName: Name; groupPath: string };

const earlier = (count: number) => plural(count, 'earlier expense');

type LateJoinRequested = LateJoin &
  Currency & {
    actorId: string;
    actorName: Name;
    approverId: string;
    count: number;
    /** Of all the expenses. */
    amount: number;
    descriptions: string[];
  };

export function renderLateJoinRequested(input: LateJoinRequested): RenderedPush {
  const { actorId, approverId } = input;
  const title = `${called(input.actorName)} wants to add ${called(input.joinerName)} to ${earlier(input.count)}`;
  const what = `${listedInShort(input.descriptions)} — ${money(input.amount, input.currency)}`;
  const body = `${what}. It’s yours to approve or decline.`;
  const push = notification('late_join.requested', actorId, title, body, input.groupPath, [approverId]);
  return { ...push, actorId };
}

type LateJoinAnswered = LateJoin & {
  /** The last to answer, and how many have answered the same. */
  approverName: Name;
  approvers: number;
  /** Null when the expenses were settled up first. */
  approved: boolean | null;
  askerId: Id;
  count: number;
};

export function renderLateJoinAnswered(input: LateJoinAnswered, actor: Id): RenderedPush {
  const { approved, askerId, approvers, count, groupPath } = input;
  const joiner = called(input.joinerName);
  if (approved === null) {
    const title = 'Your request expired';
    const body = `Nobody answered about adding ${joiner} before ${earlier(count)} ${count === 1 ? 'was' : 'were'} settled up.`;
    return notification('late_join.answered', null, title, body, groupPath, [askerId]);
  }
  const answer = approved ? 'approved' : 'declined';
  const title = `Your request was ${answer}`;
  const others = approvers > 1 ? ` and ${plural(approvers - 1, 'other')}` : '';
  const body = `${called(input.approverName)}${others} ${answer} adding ${joiner} to ${earlier(count)}.`;
  return notification('late_join.answered', actor, title, body, groupPath, [askerId]);
}

type LateJoinAdded = LateJoin &
  Currency & {
    joinerId: string;
    groupName: string;
    /** Whose share has changed: all in all, in cents, before and now. The actor is the last who added the joiner. */
    changes: {
      userId: string;
      count: number;
      was: number | null;
      is: number;
      actorId: string;
      actorName: Name;
    }[];
  };

export function renderLateJoinAdded(input: LateJoinAdded): RenderedPush[] {
  const cents = (value: number) => money(value / 100, input.currency);
  return input.changes.map(({ userId, count, was, is, actorId, actorName }) => {
    const added = userId === input.joinerId ? 'you' : called(input.joinerName);
    const title = `${called(actorName)} added ${added} to ${earlier(count)}`;
    const body = `${input.groupName}: your share ${was === null ? '' : `${cents(was)} → `}${cents(is)}`;
    return { ...notification('late_join.added', actorId, title, body, input.groupPath, [userId]), actorId };
  });
}
