import type * as phone from './at-once';

/** A browser's `Image` shows its source a moment late, also one that is there: what lies below would flash. */
export const atOnce: typeof phone.atOnce = (uri) => ({ uri });
