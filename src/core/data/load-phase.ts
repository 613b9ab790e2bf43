/** What a detail screen draws: its content, a skeleton, a notice with a retry, or "not found". */
export type LoadPhase = 'ready' | 'loading' | 'offline' | 'notFound';

export function loadPhase({
  found,
  loading,
  error,
}: {
  found: boolean;
  loading: boolean;
  error: Error | null;
}): LoadPhase {
  if (found) return 'ready';
  if (loading) return 'loading';
  return error ? 'offline' : 'notFound';
}

/** Of several loaders on one screen, the first that is not ready decides. */
export const firstUnready = (...phases: LoadPhase[]): LoadPhase =>
  phases.find((phase) => phase !== 'ready') ?? 'ready';
