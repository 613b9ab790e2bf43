/*
 * Runs the rating check against a made-up phone whose services all favour the prompt, so that a
 * case need change only what it is about and see which outcome follows. Storage is a map that the
 * check itself writes to, which lets a case read back what was remembered or run the check again
 * on it. The last case goes through the prompter, to see how it treats overlapping calls.
 */
import { createRatingPrompter, RATING_KEY, type RatingServices, runRatingCheck } from './rating-check';

const NOW = Date.parse('2026-06-01T12:00:00Z');
const daysAgo = (days: number) => new Date(NOW - days * 86_400_000).toISOString();

/** Somebody for whom the prompt shows, unless told otherwise. */
function phone(change: Partial<RatingServices> = {}, memory: unknown = { firstSession: 'earlier' }) {
  // A string is stored as it is, so that a case can hold text that is not JSON.
  const stored = new Map([[RATING_KEY, typeof memory === 'string' ? memory : JSON.stringify(memory)]]);
  const services: RatingServices = {
    now: () => NOW,
    sessionId: 'this-run',
    storeReview: { hasAction: async () => true, requestReview: jest.fn(async () => {}) },
    storage: {
      getItem: async (key) => stored.get(key) ?? null,
      setItem: async (key, value) => void stored.set(key, value),
    },
    accountCreatedAt: async () => daysAgo(7),
    countActions: async () => 3,
    settle: async () => {},
    free: () => true,
    onPrompted: jest.fn(),
    ...change,
  };
  return { services, memory: () => JSON.parse(stored.get(RATING_KEY)!) };
}

test('asks somebody who knows the app, and remembers when', async () => {
  const { services, memory } = phone();
  expect(await runRatingCheck(services, 'received')).toBe('prompted');
  expect(services.storeReview!.requestReview).toHaveBeenCalledTimes(1);
  expect(services.onPrompted).toHaveBeenCalledWith('received');
  // The first session survives because the check merges its change into what it has read.
  expect(memory()).toEqual({ firstSession: 'earlier', lastAskedAt: new Date(NOW).toISOString() });
  // The clock stands still, so 0 of the needed 120 days have gone by.
  expect(await runRatingCheck(services, 'received')).toBe('recent');
});

/**
 * Tries both sides of the limits: 119 days since the last asking is too recent and 120 is enough,
 * while an account of 6.95 days falls short of 7. The unreadable 'once' never counts as long ago,
 * so it holds the prompt back.
 */
const outcomes: { outcome: string; services?: Partial<RatingServices>; memory?: unknown }[] = [
  { outcome: 'no-module', services: { storeReview: null } },
  { outcome: 'recent', memory: { firstSession: 'earlier', lastAskedAt: daysAgo(119) } },
  { outcome: 'recent', memory: { firstSession: 'earlier', lastAskedAt: 'once' } },
  { outcome: 'prompted', memory: { firstSession: 'earlier', lastAskedAt: daysAgo(120) } },
  { outcome: 'first-session', memory: 'not JSON' },
  { outcome: 'first-session', memory: { firstSession: 'this-run' } },
  { outcome: 'too-new', services: { accountCreatedAt: async () => daysAgo(6.95) } },
  { outcome: 'too-new', services: { accountCreatedAt: async () => null } },
  { outcome: 'mid-flow', services: { free: () => false } },
  {
    outcome: 'no-action',
    services: { storeReview: { hasAction: async () => false, requestReview: async () => {} } },
  },
  { outcome: 'too-few', services: { countActions: async () => 2 } },
  { outcome: 'too-few', services: { countActions: async () => null } },
  { outcome: 'failed', services: { countActions: () => Promise.reject(new Error('offline')) } },
];
test.each(outcomes)('$outcome', async ({ outcome, services, memory }) => {
  // What an entry leaves out arrives as undefined, for which phone uses its defaults.
  expect(await runRatingCheck(phone(services, memory).services, 'payment')).toBe(outcome);
});

test('the first run ever is remembered, and a second check waits for no first', async () => {
  const first = phone({}, {});
  expect(await runRatingCheck(first.services, 'payment')).toBe('first-session');
  // The id was stored during this very check, which still ends as 'first-session' because it goes
  // by the memory read before the write.
  expect(first.memory().firstSession).toBe('this-run');

  const prompt = createRatingPrompter(() => phone().services);
  // The first call sets the flag before it awaits anything, so the second already finds it set.
  expect(await Promise.all([prompt('payment'), prompt('payment')])).toEqual(['prompted', 'busy']);
  // Shows that the flag is released afterwards. Each check gets a new phone here; on the same one
  // the answer would be 'recent'.
  expect(await prompt('payment')).toBe('prompted');
});
