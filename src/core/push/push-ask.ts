/*
 * Decides whether the phone's question for notifications has to wait, from two times kept in the
 * plain store. Holding stamps one and releasing clears it; deferring clears the hold first and
 * then stamps the other, so the longer wait replaces the shorter. Loading the module also clears
 * three old keys.
 */
import { DAY_MS } from '@/money/dates';
import { recall, remember } from '@/platform/plain-store';

// The phone's question for notifications waits while somebody sets up their account, and after they put it off.

const HELD_KEY = 'hovi:push-ask-held:v1';
const DEFERRED_KEY = 'hovi:push-ask-deferred:v1';

// What older versions left on the phone.
for (const key of [
  'hovi:onboarding-draft:v1',
  'hovi:onboarding-house-defaults:v1',
  'hovi:new-account-prefill:v1',
]) {
  void remember(key, null);
}

const PUSH_HOLD_MS = 45 * 60_000;
const PUSH_DEFER_MS = 3 * DAY_MS;

type Stamps = { heldAt: number | null; deferredAt: number | null; now: number };

export function pushAskHeld({ heldAt, deferredAt, now }: Stamps): boolean {
  // A wait ends exactly when its time is up. A stamp that is no number, or lies in the future
  // after the clock was set back, does not hold the question.
  const within = (stamp: number | null, time: number) =>
    stamp !== null && Number.isFinite(stamp) && now - stamp >= 0 && now - stamp < time;
  return within(heldAt, PUSH_HOLD_MS) || within(deferredAt, PUSH_DEFER_MS);
}

export const holdPushAsk = () => stamp(HELD_KEY);

export const releasePushAsk = () => remember(HELD_KEY, null);

export async function deferPushAsk(): Promise<void> {
  await releasePushAsk();
  await stamp(DEFERRED_KEY);
}

export async function pushAskDeferred(): Promise<boolean> {
  const [heldAt, deferredAt] = await Promise.all([HELD_KEY, DEFERRED_KEY].map(read));
  return pushAskHeld({ heldAt: heldAt ?? null, deferredAt: deferredAt ?? null, now: Date.now() });
}

const stamp = (key: string) => remember(key, String(Date.now()));

async function read(key: string): Promise<number | null> {
  const stored = await recall(key);
  return stored === null ? null : Number(stored);
}
