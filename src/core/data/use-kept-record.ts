import { useCallback, useEffect, useRef, useState } from 'react';

/**
 * A record that a page deletes is gone from the backend before the page has closed. From `keep(true)` on, the page goes
 * on with the one last shown.
 */
export function useKeptRecord<Row>(loaded: Row | null): {
  record: Row | null;
  isKept: boolean;
  keep: (on: boolean) => void;
} {
  const last = useRef(loaded);
  const [kept, setKept] = useState<Row | null>(null);
  useEffect(() => {
    if (loaded) last.current = loaded;
  }, [loaded]);
  const keep = useCallback((on: boolean) => setKept(on ? last.current : null), []);
  return { record: kept ?? loaded, isKept: kept !== null, keep };
}
