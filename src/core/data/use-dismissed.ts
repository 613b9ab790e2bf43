import { useEffect, useState } from 'react';
import { recallList, remember } from '@/platform/plain-store';

/** What the user has put away on this phone, kept under `storeKey`; null until it has been read. */
export function useDismissed(storeKey: string) {
  const [known, setKnown] = useState<{ storeKey: string; keys: ReadonlySet<string> } | null>(null);
  useEffect(() => {
    let current = true;
    void recallList<string>(storeKey).then((keys) => current && setKnown({ storeKey, keys: new Set(keys) }));
    return () => {
      current = false;
    };
  }, [storeKey]);

  const keys = known?.storeKey === storeKey ? known.keys : null;
  return {
    keys,
    dismiss(key: string): void {
      const next = new Set([...(keys ?? []), key]);
      setKnown({ storeKey, keys: next });
      void remember(storeKey, JSON.stringify([...next]));
    },
  };
}
