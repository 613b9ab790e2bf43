import { showProblem } from '@/shell/alerts';

/** An absence is saved, but nobody knows yet whether it moves any bills. */
export const showBillsUnchecked = (error: unknown, retry?: () => void, onDone?: () => void): void =>
  showProblem({
    title: 'Couldn’t check the bills',
    message: 'That’s saved. Only the bills it moves weren’t checked.',
    ghost: 'calendar',
    error,
    retry,
    onDone,
  });
