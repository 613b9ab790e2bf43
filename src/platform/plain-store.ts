import AsyncStorage from '@react-native-async-storage/async-storage';

/** What the app needs of a key-value store. */
export type KeyValueStore = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
};

/** The phone's plain key-value store: not for secrets. */
export const plainStore = AsyncStorage;
