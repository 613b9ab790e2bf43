import type * as phone from './glide';

/** In a browser they would also glide when the page is moved or the window changes, in from far outside. */
export const glide: typeof phone.glide = undefined;
