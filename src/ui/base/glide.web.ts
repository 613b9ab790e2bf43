import type * as phone from './glide';

/** A browser would squash them on the way, and let them glide in from far outside when the page is moved. */
export const glide: typeof phone.glide = undefined;

/** In a browser it would lie over what takes its place. */
export const fadeAway: typeof phone.fadeAway = undefined;
