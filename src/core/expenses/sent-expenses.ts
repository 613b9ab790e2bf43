import {
  type Moment,
  readMemory,
  readPersisted,
  thisMoment,
  writeMemory,
  writePersisted,
} from '@/core/data/focus-cache';
import { createSignal } from '@/platform/signal';
import type { CreateExpenseInput } from './create-expense';
import { type QueueItem, toPayload } from './queue-items';

/** One that has reached the backend, told as those in the queue are. */
export type SentExpense = QueueItem & { sentAt: number };

/** Longer than people are without a network. */
const KEPT_MS = 7 * 86_400_000;

const keyOf = (userId: string) => `sent-expenses:${userId}`;

const changed = createSignal();
export const onSentChanged = changed.listen;

/** By expense id, what was sent since the app started; all else came before any load of now. */
const sentOrder = new Map<string, number>();

async function readSent(userId: string): Promise<SentExpense[]> {
  const key = keyOf(userId);
  const kept = readMemory(key) ? null : await readPersisted(key, { anyBuild: true });
  // It may have been written while the phone read.
  return (readMemory(key)?.data ?? kept ?? []) as SentExpense[];
}

async function writeSent(userId: string, sent: SentExpense[]): Promise<void> {
  writeMemory(keyOf(userId), sent);
  changed.raise();
  await writePersisted(keyOf(userId), sent);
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
  sentOrder.set(id, thisMoment().order);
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
  await writeSent(createdBy, [...earlier, sent]);
}

/**
 * For a list of stored expenses, of one group or of every one, that has just been loaded. What was sent before that began
 * and is missing in it has been deleted since, or is old: no screen shows it any more.
 */
export async function forgetMissing(
  userId: string,
  groupId: string | null,
  began: Moment,
  loaded: readonly { id: string }[],
): Promise<void> {
  const there = new Set(loaded.map(({ id }) => id));
  const sent = await readSent(userId);
  const left = sent.filter(
    (item) =>
      there.has(item.id) ||
      (groupId !== null && item.groupId !== groupId) ||
      (sentOrder.get(item.id) ?? 0) > began.order,
  );
  if (left.length < sent.length) await writeSent(userId, left);
}
