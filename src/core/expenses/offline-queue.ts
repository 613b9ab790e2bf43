import { currentUserId } from '@/core/backend/current-user';
import { withRoom } from '@/core/data/focus-cache';
import { failureWords, WordedError } from '@/core/problems';
import { settleWithin } from '@/core/settle-within';
import { knownToTabs, stepsInTabs } from '@/platform/other-tabs';
import { type KeyValueStore, plainStore } from '@/platform/plain-store';
import { createSignal } from '@/platform/signal';
import { canBeSentLater } from './can-be-sent-later';
import { type CreateExpenseInput, newExpenseId } from './create-expense';
import { createWaitingExpense } from './create-waiting';
import { offlinePhotos } from './offline-photos';
import {
  flushOrder,
  fromPayload,
  newPendingId,
  parseQueue,
  QUEUE_KEY,
  type QueuedPhoto,
  type QueueItem,
  serialiseQueue,
  toPayload,
  withoutPending,
  withPending,
} from './queue-items';

/** Nobody waits longer for what they have not asked for. */
const SENDING_MS = 2000;

export type FlushCounts = { saved: number; failed: number };

/** What the queue works with; tests put others in. */
const parts = {
  storage: plainStore as Pick<KeyValueStore, 'getItem' | 'setItem'>,
  create: createWaitingExpense as (input: CreateExpenseInput) => Promise<unknown>,
  photos: offlinePhotos,
};

export const configureOfflineQueue = (options: Partial<typeof parts>): void =>
  void Object.assign(parts, options);

export const readQueue = async (): Promise<QueueItem[]> => parseQueue(await parts.storage.getItem(QUEUE_KEY));

const changed = createSignal();
export const onQueueChanged = changed.listen;

let lastStep: Promise<unknown> = Promise.resolve();

/** One step on the stored list after the other: two at once would drop what the first one wrote. */
function inTurn<T>(step: () => Promise<T>): Promise<T> {
  const result = lastStep.then(step);
  lastStep = result.catch(() => {});
  return result;
}

/** Answers the list as it was before. */
const changeQueue = (change: (items: QueueItem[]) => QueueItem[]): Promise<QueueItem[]> =>
  inTurn(async () => {
    const items = await readQueue();
    await withRoom(() => parts.storage.setItem(QUEUE_KEY, serialiseQueue(change(items))));
    changed.raise();
    return items;
  });

const changeItem = (id: string, change: (item: QueueItem) => QueueItem) =>
  changeQueue((items) => items.map((item) => (item.id === id ? change(item) : item)));

/** Keeps an expense that could not be sent; its photo too when that has not been uploaded yet. */
export async function enqueueExpense(
  input: CreateExpenseInput,
  id: string = newPendingId(),
  photo?: Pick<QueuedPhoto, 'localUri' | 'path'>,
): Promise<QueueItem> {
  const payload = toPayload({ ...input, id: input.id ?? newExpenseId() });
  const item: QueueItem = {
    id,
    groupId: input.houseId,
    payload: photo ? { ...payload, receiptPath: photo.path } : payload,
    createdAt: new Date().toISOString(),
    attempts: 0,
    lastError: null,
    ...(photo ? { photo: { localUri: photo.localUri, path: photo.path, uploaded: false } } : {}),
  };
  await changeQueue((items) => withPending(items, item));
  return item;
}

/** Items that another step sees to, and whether a form still waits for the answer. */
const beingSent = new Map<string, () => boolean>();
/** The form that waits for an item must not take it for a double of its own. */
export const isAwaited = (itemId: string) => beingSent.get(itemId)?.() ?? false;

/** The queue leaves an item alone while `send` sees to it, in other tabs too. */
export async function withoutQueue<T>(
  itemId: string,
  isFormWaiting: () => boolean,
  send: () => Promise<T>,
): Promise<T> {
  beingSent.set(itemId, isFormWaiting);
  try {
    return await knownToTabs(itemId, send);
  } finally {
    beingSent.delete(itemId);
    changed.raise();
  }
}

const isOf = (userId?: string | null) => (item: QueueItem) => !userId || item.payload.createdBy === userId;
const isFailed = ({ status }: QueueItem) => status === 'failed';

/** What is not stored yet, of one group or of every one. */
export async function pendingExpenses(groupId?: string | null, userId?: string | null): Promise<QueueItem[]> {
  const items = (await inTurn(readQueue)).filter((item) => !groupId || item.groupId === groupId);
  const seenTo = [...beingSent.keys(), ...(await stepsInTabs())];
  return flushOrder(items.filter(isOf(userId)))
    .filter((item) => !isFailed(item))
    .map((item) => (seenTo.includes(item.id) ? { ...item, isBeingSent: true } : item));
}

const dueItems = async (userId?: string | null) =>
  (await pendingExpenses(null, userId)).filter(({ isBeingSent }) => !isBeingSent);

/** What the backend refused, of every group. */
export async function failedExpenses(userId?: string | null): Promise<QueueItem[]> {
  return flushOrder((await readQueue()).filter(isFailed).filter(isOf(userId)));
}

/** Its photo has arrived by another way. */
export const notePhotoUploaded = (id: string) =>
  changeItem(id, (item) => ({ ...item, ...(item.photo && { photo: { ...item.photo, uploaded: true } }) }));

export async function discardPending(id: string): Promise<void> {
  const items = await changeQueue((stored) => withoutPending(stored, id));
  await removePhoto(items.find((item) => item.id === id));
}

/** After an account is deleted nobody could send or discard what it left here. */
export async function discardAllOf(userId: string): Promise<void> {
  for (const { id } of (await readQueue()).filter(isOf(userId))) await discardPending(id);
}

async function removePhoto(item?: QueueItem): Promise<void> {
  if (item?.photo) await parts.photos.remove(item.photo.localUri).catch(() => {});
}

export async function retryPending(id: string, userId?: string | null): Promise<FlushCounts> {
  await changeItem(id, ({ status, ...item }) => item);
  // One that runs has chosen its items already.
  await flushing?.catch(() => {});
  return flushQueue(userId);
}

let flushing: Promise<FlushCounts> | null = null;

/** Sends what waits, oldest first; while that runs, every call gets the same answer. */
export function flushQueue(userId?: string | null): Promise<FlushCounts> {
  flushing ??= flush(userId).finally(() => {
    flushing = null;
  });
  return flushing;
}

async function flush(userId?: string | null): Promise<FlushCounts> {
  const counts = { saved: 0, failed: 0 };
  const owner = userId || (await signedInUser());
  const chosen = owner ? await dueItems(owner) : [];
  for (const { id } of chosen) {
    const item = (await inTurn(readQueue)).find((stored) => stored.id === id);
    if (!item || isFailed(item)) continue;
    // Sent for anybody else, an expense would be refused or get the wrong creator.
    if ((await signedInUser()) !== owner) break;
    try {
      const input = await prepare(item);
      if ((await signedInUser()) !== owner) break;
      await parts.create(input);
      await changeQueue((items) => withoutPending(items, id));
      counts.saved += 1;
      await removePhoto(item);
    } catch (error) {
      if ((await signedInUser()) !== owner) break;
      counts.failed += 1;
      await noteFailure(id, error);
    }
  }
  return counts;
}

/** Whether an expense of theirs still waits to be sent, in one group or in any. */
export const isAnyWaiting = async (userId: string, groupId?: string): Promise<boolean> =>
  (await readQueue()).some(
    (item) => !isFailed(item) && isOf(userId)(item) && (!groupId || item.groupId === groupId),
  );

/** Whether the app ended while, or soon after, one of their expenses was being sent for the first time. */
export const wasInterrupted = async (userId: string): Promise<boolean> =>
  (await dueItems(userId)).some(({ attempts }) => attempts === 0);

/**
 * For whoever is about to leave a group, which takes no expense of theirs afterwards: sends what waits there, or
 * anywhere, and fails with a sentence while something still does.
 */
export async function sendBeforeLeaving(userId: string, groupId?: string): Promise<void> {
  if (!(await isAnyWaiting(userId, groupId))) return;
  await flushing?.catch(() => {});
  await flushQueue(userId).catch(() => {});
  if (await isAnyWaiting(userId, groupId)) {
    throw new WordedError('An expense you logged is still waiting to be sent. Check your connection first.');
  }
}

/** For whoever is about to sign out: how many of their expenses stay on this phone, after one more try to send them. */
export async function countUnsent(userId: string): Promise<number> {
  await settleWithin<unknown>(flushQueue(userId), SENDING_MS, null);
  return (await readQueue()).filter(isOf(userId)).length;
}

/** Null too when a stale session cannot be renewed for want of a network. */
export const signedInUser = () => currentUserId().catch(() => null);

/** Sees to the id and the photo of an expense; each step is written down, so that it counts for later attempts. */
async function prepare({ id, payload, photo }: QueueItem): Promise<CreateExpenseInput> {
  const input = fromPayload(payload);
  if (!input.id) {
    input.id = newExpenseId();
    await changeItem(id, (item) => ({ ...item, payload: { ...item.payload, id: input.id } }));
  }
  if (photo && !photo.uploaded) {
    if (!(await parts.photos.upload(photo.localUri, photo.path))) {
      return { ...input, receiptPath: null, receiptHash: null };
    }
    await notePhotoUploaded(id);
  }
  return input;
}

export const noteFailure = (id: string, error: unknown) =>
  changeItem(id, (item) => ({
    ...item,
    attempts: (item.attempts ?? 0) + 1,
    // What goes out by itself later is safe, and has no fault to tell of.
    ...(canBeSentLater(error)
      ? { lastError: null }
      : { lastError: failureWords(error, 'Something went wrong.'), status: 'failed' }),
  }));
