import { useEffect, useState } from 'react';
import { recall, remember } from '@/platform/plain-store';

const storageKey = (userId: string) => `hovi:home-balance:v1:${userId}`;

/** By user, as far as read in this run of the app. */
const known = new Map<string, string | null>();

/** The balance that the user looked at last: undefined until read, null for none. */
export function useStoredView(userId: string) {
  const [read, setRead] = useState<{ userId: string; key: string | null } | null>(null);
  useEffect(() => {
    if (known.has(userId)) return;
    let gone = false;
    void recall(storageKey(userId)).then((key) => {
      // A view chosen in the meantime counts.
      if (!known.has(userId)) known.set(userId, key);
      if (!gone) setRead({ userId, key: known.get(userId) ?? null });
    });
    return () => {
      gone = true;
    };
  }, [userId]);

  const storedKey = known.has(userId) ? known.get(userId) : read?.userId === userId ? read.key : undefined;
  return {
    storedKey,
    store(key: string): void {
      known.set(userId, key);
      void remember(storageKey(userId), key);
    },
  };
}
