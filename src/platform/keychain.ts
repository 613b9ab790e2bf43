/**
 * Keeps strings by key through expo-secure-store, which is required inside a try so that its
 * absence gives null rather than an error on import.
 */
export type Keychain = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};

/** The device keychain; null in a build without one. */
export const keychain: Keychain | null = openKeychain();

function openKeychain(): Keychain | null {
  try {
    const store = require('expo-secure-store') as typeof import('expo-secure-store');
    // Readable after the first unlock, even when locked again; never moved to another device.
    const access = { keychainAccessible: store.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };
    return {
      get: (key) => store.getItemAsync(key, access),
      set: (key, value) => store.setItemAsync(key, value, access),
      remove: (key) => store.deleteItemAsync(key, access),
    };
  } catch {
    return null;
  }
}
