import { createSignal } from '@/platform/signal';

const changed = createSignal();
const asked = createSignal();

/** Called after every write that other screens must know of: focused ones load again. */
export const dataChanged = changed.raise;
export const onDataChanged = changed.listen;

/**
 * Somebody has pulled a page down, or pressed "Refresh" or "Retry": whatever stands beside the page's own data, as who
 * is in the house, loads anew with it, and what waits on the phone is sent.
 */
export const freshnessAsked = asked.raise;
export const onFreshnessAsked = asked.listen;
