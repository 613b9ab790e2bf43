import type { Keychain } from './keychain';

/** Browsers have no keychain. */
export const keychain: Keychain | null = null;
