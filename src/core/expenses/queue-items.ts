import type { CreateExpenseInput } from './create-expense';

export const QUEUE_KEY = 'hovi.offline-expenses.v1';

/** An expense as it waits on the phone. */
type ExpensePayload = Omit<CreateExpenseInput, 'splits'> & {
  splits: [userId: string, cents: number][];
};

export type QueueItem = {
  id: string;
  groupId: string;
  payload: ExpensePayload;
  createdAt: string;
  attempts: number;
  lastError: string | null;
  /** The backend refused it; only the user sends it again. */
  status?: 'failed';
  /** Told of one that is on its way just now; never stored. */
  isBeingSent?: boolean;
  photo?: QueuedPhoto;
};

/** A receipt photo that waits with its expense: a file on the phone, and where in the bucket it goes. */
export type QueuedPhoto = { localUri: string; path: string; uploaded: boolean };

export const toPayload = (input: CreateExpenseInput): ExpensePayload => ({
  ...input,
  splits: [...input.splits],
});

export const fromPayload = (payload: ExpensePayload): CreateExpenseInput => ({
  ...payload,
  splits: new Map(payload.splits),
});

/** The stored list; what cannot be read counts as empty. */
export function parseQueue(text: string | null | undefined): QueueItem[] {
  try {
    const stored: unknown = JSON.parse(text || '[]');
    return Array.isArray(stored) ? stored.filter(isQueueItem) : [];
  } catch {
    return [];
  }
}

function isQueueItem(value: unknown): value is QueueItem {
  const { id, groupId, payload } = (value ?? {}) as Partial<QueueItem>;
  return typeof id === 'string' && typeof groupId === 'string' && Boolean(payload);
}

export const serialiseQueue = (items: readonly QueueItem[]): string => JSON.stringify(items);

export const withPending = (items: QueueItem[], item: QueueItem): QueueItem[] =>
  items.some(({ id }) => id === item.id) ? items : [...items, item];

export const withoutPending = (items: QueueItem[], id: string): QueueItem[] =>
  items.filter((item) => item.id !== id);

/** Oldest first. */
export const flushOrder = (items: readonly QueueItem[]): QueueItem[] =>
  [...items].sort((a, b) => (a.createdAt < b.createdAt ? -1 : a.createdAt > b.createdAt ? 1 : 0));

export const newPendingId = (now = Date.now()): string =>
  `${now.toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
