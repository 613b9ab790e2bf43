// Nothing here runs: the database does this work, in `private.file_news` and `private.is_muted`. Mend a rule there.
// (Edits are folded into one change in `private.expense_news`.)
import { type Change, EVENT_SHAPE, isNotifyEvent } from './events.ts';
import type { ExpenseSnapshot } from './expenses.ts';
import type { Name } from './words.ts';

export type HistoryEntry = {
  id: string;
  kind: string;
  actorId: string;
  at: string;
  before?: ExpenseSnapshot | null;
  after?: ExpenseSnapshot | null;
  changes: Change[];
};

type WholeEntry = HistoryEntry & { before: ExpenseSnapshot; after: ExpenseSnapshot };

/** Re-splits by days away have an event of their own. */
function announceable(entry: HistoryEntry): entry is WholeEntry {
  return (
    (entry.kind === 'edit' || entry.kind === 'late_join') &&
    !!entry.before &&
    !!entry.after &&
    !entry.changes.some(({ field }) => field === 'resplit')
  );
}

/** One person's edits within the same ten minutes of the clock are told as one change. */
const CHANGE_WINDOW_MS = 600_000;

const changeBucket = (at: string) => Math.floor(Date.parse(at) / CHANGE_WINDOW_MS);

export const changedEventKey = (expenseId: string, actorId: string, at: string) =>
  `expense.changed:${expenseId}:${actorId}:${changeBucket(at)}`;

/** From before the actor's first edit in that window to after the given one. */
export function netChange(
  entries: HistoryEntry[],
  id: string,
): { before: ExpenseSnapshot; after: ExpenseSnapshot } | null {
  const told = entries.find((entry) => entry.id === id);
  if (!told || !announceable(told)) return null;
  const [first] = entries
    .filter(announceable)
    .filter(
      (entry) =>
        entry.actorId === told.actorId &&
        changeBucket(entry.at) === changeBucket(told.at) &&
        Date.parse(entry.at) <= Date.parse(told.at),
    )
    .sort(
      (a, b) => Date.parse(a.at) - Date.parse(b.at) || Number(a.id === told.id) - Number(b.id === told.id),
    );
  return first ? { before: first.before, after: told.after } : null;
}

/** Whose unread item about the subject is renewed, and who gets a new one. */
export function splitForRefresh(userIds: string[], inboxIds: Map<string, string>) {
  const refresh: { userId: string; inboxId: string }[] = [];
  const fresh: string[] = [];
  for (const userId of userIds) {
    const inboxId = inboxIds.get(userId);
    if (inboxId) refresh.push({ userId, inboxId });
    else fresh.push(userId);
  }
  return { refresh, fresh };
}

/** Unread items of people whom the subject no longer concerns. */
export const staleInboxRows = (
  rows: { userId: string; inboxId: string; read: boolean }[],
  userIds: string[],
): string[] => rows.filter((row) => !row.read && !userIds.includes(row.userId)).map((row) => row.inboxId);

export function isNewerSubject(current: Name, candidate: Name): boolean {
  if (!candidate) return false;
  return !current || Date.parse(candidate) >= Date.parse(current);
}

/** Whether muting one person in the ledger silences the event. */
export const personMuteApplies = (event: string): boolean =>
  isNotifyEvent(event) && EVENT_SHAPE[event].kind === 'friends' && EVENT_SHAPE[event].scope === 'profile';

export const withoutMuted = (userIds: string[], muted: string[]) =>
  userIds.filter((userId) => !muted.includes(userId));
