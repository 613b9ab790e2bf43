import AsyncStorage from '@react-native-async-storage/async-storage';

/** What the app needs of a key-value store. */
export type KeyValueStore = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  removeItem(key: string): Promise<void>;
};

/** The phone's plain key-value store: not for secrets. */
export const plainStore = AsyncStorage;

/** For small things that the app can do without: a store that fails is an empty one. */
export const recall = (key: string): Promise<string | null> => plainStore.getItem(key).catch(() => null);

/** Null forgets what was there. */
export const remember = (key: string, text: string | null): Promise<void> =>
  (text === null ? plainStore.removeItem(key) : plainStore.setItem(key, text)).catch(() => {});

/** A list that was remembered as JSON; null when there is none. */
export async function recallList<Item>(key: string): Promise<Item[] | null> {
  try {
    const stored: unknown = JSON.parse((await recall(key)) ?? 'null');
    return Array.isArray(stored) ? stored : null;
  } catch {
    return null;
  }
}
