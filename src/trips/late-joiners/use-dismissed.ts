import { useEffect, useState } from 'react';
import { plainStore } from '@/platform/plain-store';

const keyFor = (tripId: string) => `hovi:late-join:v1:${tripId}`;

/** The late joiners whom the organiser has put away on this phone; null until they have been read. */
export function useDismissed(tripId: string) {
  const [known, setKnown] = useState<{ tripId: string; keys: ReadonlySet<string> } | null>(null);
  useEffect(() => {
    let current = true;
    void readKeys(tripId).then((keys) => current && setKnown({ tripId, keys }));
    return () => {
      current = false;
    };
  }, [tripId]);

  const keys = known?.tripId === tripId ? known.keys : null;
  return {
    keys,
    dismiss(key: string): void {
      const next = new Set([...(keys ?? []), key]);
      setKnown({ tripId, keys: next });
      plainStore.setItem(keyFor(tripId), JSON.stringify([...next])).catch(() => {});
    },
  };
}

async function readKeys(tripId: string): Promise<ReadonlySet<string>> {
  try {
    const stored: unknown = JSON.parse((await plainStore.getItem(keyFor(tripId))) ?? '[]');
    return new Set(Array.isArray(stored) ? stored : []);
  } catch {
    return new Set();
  }
}
