import * as SecureStore from 'expo-secure-store';

export type Keychain = {
  get(key: string): Promise<string | null>;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
};

const access = { keychainAccessible: SecureStore.AFTER_FIRST_UNLOCK_THIS_DEVICE_ONLY };

/** The device keychain; null where there is none. */
export const keychain: Keychain | null = {
  get: (key) => SecureStore.getItemAsync(key, access),
  set: (key, value) => SecureStore.setItemAsync(key, value, access),
  remove: (key) => SecureStore.deleteItemAsync(key, access),
};
