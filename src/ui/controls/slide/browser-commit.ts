import { isAndroid } from '../../base/tokens';

/** Browsers know no named actions: there the keyboard commits, and the click that a screen reader makes. */
export function browserCommit(commit: () => void) {
  if (isAndroid) return null;
  return {
    tabIndex: 0 as const,
    onKeyDown(event: { key: string; repeat: boolean; preventDefault: () => void }) {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      if (!event.repeat) commit();
    },
    onClick: ({ detail }: { detail: number }) => detail === 0 && commit(),
  };
}
