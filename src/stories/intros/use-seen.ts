import { useCallback, useEffect, useRef } from 'react';

/** Seen is seen, however the screen is left: marks it once, at the first call or else when the screen goes. */
export function useSeen(mark: () => void): () => void {
  const latest = useRef(mark);
  useEffect(() => {
    latest.current = mark;
  });
  const marked = useRef(false);
  const once = useCallback(() => {
    if (marked.current) return;
    marked.current = true;
    latest.current();
  }, []);
  useEffect(() => once, [once]);
  return once;
}
