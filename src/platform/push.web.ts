/*
 * Gives callers the phone's push functions with nothing behind them, so shared code can call them
 * in a browser too. Questions are answered with false or null; getPushToken alone throws, as it
 * has no token to return.
 */
import type * as phone from './push';

// The browser version takes no pushes: the inbox tells the same things.
export const pushesSupported: boolean = false;
export const canReceivePushes: typeof phone.canReceivePushes = () => false;
export const pushProjectId: typeof phone.pushProjectId = () => null;
export const getPushToken: typeof phone.getPushToken = async () => {
  throw new Error('No pushes in a browser.');
};
export const readPushPermission: typeof phone.readPushPermission = async () => ({
  granted: false,
  canAskAgain: false,
});
/**
 * Asking shows no prompt and gives the same refusal as reading.
 */
export const askPushPermission = readPushPermission;
export const createPushChannel: typeof phone.createPushChannel = async () => {};
export const setBadge: typeof phone.setBadge = async () => {};
export const dismissDeliveredPushes: typeof phone.dismissDeliveredPushes = async () => {};
export const showPushesWhileOpen: typeof phone.showPushesWhileOpen = () => {};
/**
 * The listeners are dropped, but callers still get a function to unsubscribe with.
 */
export const followPushes: typeof phone.followPushes = () => () => {};
export const lastPushTap: typeof phone.lastPushTap = () => null;
export const clearLastPushTap: typeof phone.clearLastPushTap = async () => {};
