import { type RefObject, useEffect, useRef } from 'react';

/** Tells a step that takes a while whether the component that began it has gone from the screen meanwhile. */
export function useGone(): RefObject<boolean> {
  const gone = useRef(false);
  useEffect(() => {
    gone.current = false;
    return () => {
      gone.current = true;
    };
  }, []);
  return gone;
}
