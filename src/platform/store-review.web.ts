/*
 * Browsers get no store prompt, so callers find null here.
 */
import type * as phone from './store-review';

export const storeReview: typeof phone.storeReview = null;
