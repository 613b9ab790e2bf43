import { useCallback, useLayoutEffect, useRef } from 'react';

/**
 * One function for good, which always does what the latest drawing says. For long lists, whose rows are drawn again
 * only when something they are given changes.
 */
export function useSteady<Args extends unknown[], Result>(
  latest: (...args: Args) => Result,
): (...args: Args) => Result {
  const current = useRef(latest);
  useLayoutEffect(() => {
    current.current = latest;
  });
  return useCallback((...args) => current.current(...args), []);
}
