import { readMemory, readPersisted, writeMemory, writePersisted } from '@/core/data/focus-cache';
import type { CreateExpenseInput } from './create-expense';
import { type QueueItem, toPayload } from './queue-items';

/** One that has reached the backend, told as those in the queue are. */
export type SentExpense = QueueItem & { sentAt: number };

/** What a screen shows of what is stored. */
export type LoadedList = {
  /** When its loading began. */
  asOf: number;
  expenses: readonly { id: string }[];
};

/** For a screen whose loading has failed. */
export const NOTHING_LOADED: LoadedList = { asOf: 0, expenses: [] };

/** Longer than people are without a network. */
const KEPT_MS = 7 * 86_400_000;

const keyOf = (userId: string) => `sent-expenses:${userId}`;

async function readSent(userId: string): Promise<SentExpense[]> {
  const key = keyOf(userId);
  const known = readMemory(key)?.data ?? (await readPersisted(key, { anyBuild: true }));
  return (known ?? []) as SentExpense[];
}

/** What the user has logged on this phone lately, of one group or of every one. */
export const sentExpenses = async (
  groupId: string | null | undefined,
  userId: string,
): Promise<SentExpense[]> => (await readSent(userId)).filter((item) => !groupId || item.groupId === groupId);

/** A network can break off between the sending and the next load: until then the expense shows from here. */
export async function noteSent(input: CreateExpenseInput & { id: string }): Promise<void> {
  const { id, houseId, createdBy } = input;
  const sentAt = Date.now();
  const earlier = (await readSent(createdBy)).filter(
    (item) => item.id !== id && item.sentAt > sentAt - KEPT_MS,
  );
  const sent: SentExpense = {
    id,
    groupId: houseId,
    payload: toPayload({ ...input, splits: new Map(), items: [] }),
    createdAt: new Date(sentAt).toISOString(),
    attempts: 0,
    lastError: null,
    sentAt,
  };
  const all = [...earlier, sent];
  writeMemory(keyOf(createdBy), all);
  await writePersisted(keyOf(createdBy), all);
}

/** What was sent after a list began to load, and may be missing in it. */
export function missingIn(list: LoadedList, sent: readonly SentExpense[]): SentExpense[] {
  const shown = new Set(list.expenses.map(({ id }) => id));
  return sent.filter(({ id, sentAt }) => sentAt > list.asOf && !shown.has(id));
}
