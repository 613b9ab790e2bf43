import { useCallback, useEffect, useRef, useState } from 'react';
import { hapticSlideCommit } from '@/platform/haptics';

/** The tick is seen before the step begins, and once more before the control goes back. */
const COMMIT_DELAY_MS = 120;
const RESET_DELAY_MS = 500;

type CommitSteps = {
  /** The step itself. */
  onCommit: () => void;
  /** The step runs. */
  loading: boolean;
  /** It has ended and the screen stays: the control stands ready again. */
  onReset: () => void;
};

/** The life of a control that takes its step once and by a deliberate movement. `commit` says that it was made. */
export function useCommit(steps: CommitSteps): { committed: boolean; commit: () => void } {
  const [committed, setCommitted] = useState(false);
  const latest = useRef(steps);
  useEffect(() => {
    latest.current = steps;
  });
  useEffect(() => {
    if (!committed) return;
    const timer = setTimeout(() => latest.current.onCommit(), COMMIT_DELAY_MS);
    return () => clearTimeout(timer);
  }, [committed]);
  const { loading } = steps;
  useEffect(() => {
    if (!committed || loading) return;
    const timer = setTimeout(() => {
      setCommitted(false);
      latest.current.onReset();
    }, RESET_DELAY_MS);
    return () => clearTimeout(timer);
  }, [committed, loading]);

  const commit = useCallback(() => {
    hapticSlideCommit();
    setCommitted(true);
  }, []);
  return { committed, commit };
}
