import { DAY_MS } from '@/money/dates';
import type { KeyValueStore } from '@/platform/plain-store';
import type { StoreReviewService } from '@/platform/store-review';

export const RATING = { minAccountAgeDays: 7, minActions: 3, gapDays: 120, delayMs: 2500 };
export const RATING_KEY = 'hovi:rating:v1';

/** The money steps after which the app may ask. */
export type RatingStep = 'locked_in' | 'received' | 'payment';

export type RatingServices = {
  now: () => number;
  /** Names this run of the app. */
  sessionId: string;
  storeReview: StoreReviewService | null;
  storage: Pick<KeyValueStore, 'getItem' | 'setItem'>;
  accountCreatedAt: () => Promise<string | null>;
  /** How many expenses and entries the user has recorded; null when not known. */
  countActions: () => Promise<number | null>;
  /** Waits until the step that went well is over. */
  settle: () => Promise<void>;
  /** Whether the user is in the app and not typing. */
  free: () => boolean;
  onPrompted: (step: RatingStep) => void;
};

type RatingOutcome =
  | 'no-module'
  | 'recent'
  | 'first-session'
  | 'too-new'
  | 'mid-flow'
  | 'no-action'
  | 'too-few'
  | 'prompted'
  | 'failed';

type Memory = { firstSession: string | null; lastAskedAt: string | null };

/** Asks for a rating, if this is a good moment with somebody who knows the app. */
export async function runRatingCheck(services: RatingServices, step: RatingStep): Promise<RatingOutcome> {
  try {
    return await check(services, step);
  } catch {
    return 'failed';
  }
}

async function check(services: RatingServices, step: RatingStep): Promise<RatingOutcome> {
  const { now, sessionId, storeReview, storage, free } = services;
  if (!storeReview) return 'no-module';
  const memory = readMemory(await storage.getItem(RATING_KEY));
  const remember = (change: Partial<Memory>) =>
    storage.setItem(RATING_KEY, JSON.stringify({ ...memory, ...change }));

  if (memory.lastAskedAt !== null && !isPast(memory.lastAskedAt, RATING.gapDays, now())) return 'recent';
  if (!memory.firstSession) await remember({ firstSession: sessionId });
  if (!memory.firstSession || memory.firstSession === sessionId) return 'first-session';
  const createdAt = await services.accountCreatedAt();
  if (!isPast(createdAt, RATING.minAccountAgeDays, now())) return 'too-new';

  await services.settle();
  if (!free()) return 'mid-flow';
  if (!(await storeReview.hasAction())) return 'no-action';
  const actions = await services.countActions();
  if (actions === null || actions < RATING.minActions) return 'too-few';
  if (!free()) return 'mid-flow';

  await remember({ lastAskedAt: new Date(now()).toISOString() });
  await storeReview.requestReview();
  services.onPrompted(step);
  return 'prompted';
}

/** Whether that many days have gone by since; a time that can't be read never counts. */
const isPast = (time: string | null, days: number, now: number) =>
  now - Date.parse(time ?? '') >= days * DAY_MS;

function readMemory(stored: string | null): Memory {
  const text = (value: unknown) => (typeof value === 'string' ? value : null);
  try {
    const { firstSession, lastAskedAt } = JSON.parse(stored ?? '{}') as Record<keyof Memory, unknown>;
    return { firstSession: text(firstSession), lastAskedAt: text(lastAskedAt) };
  } catch {
    return { firstSession: null, lastAskedAt: null };
  }
}

/** One check at a time: whoever comes during another hears "busy". */
export function createRatingPrompter(services: () => RatingServices) {
  let running = false;
  return async (step: RatingStep): Promise<RatingOutcome | 'busy'> => {
    if (running) return 'busy';
    running = true;
    try {
      return await runRatingCheck(services(), step);
    } finally {
      running = false;
    }
  };
}
