/*
 * Runs the step at each 'online' event while the page lives.
 */
import type * as phone from './network-back';

export const onNetworkBack: typeof phone.onNetworkBack = (step) => window.addEventListener('online', step);
