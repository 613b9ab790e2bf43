import { useEffect, useState } from 'react';
import { recallList, remember } from '@/platform/plain-store';

const keyFor = (tripId: string) => `hovi:late-join:v1:${tripId}`;

/** The late joiners whom the organiser has put away on this phone; null until they have been read. */
export function useDismissed(tripId: string) {
  const [known, setKnown] = useState<{ tripId: string; keys: ReadonlySet<string> } | null>(null);
  useEffect(() => {
    let current = true;
    void recallList<string>(keyFor(tripId)).then(
      (keys) => current && setKnown({ tripId, keys: new Set(keys) }),
    );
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
      void remember(keyFor(tripId), JSON.stringify([...next]));
    },
  };
}
