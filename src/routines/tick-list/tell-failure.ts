import { failureWords, isRefusal } from '@/core/problems';
import { showToast } from '@/ui/toasts';

export const notTicked = (done: boolean) =>
  done ? 'Couldn’t tick that off.' : 'Couldn’t put that back on the list.';

/** Says that a press came to nothing, and offers it again unless it would be refused again. */
export const tellFailure = (error: unknown, otherwise: string, again?: () => unknown): void =>
  showToast(
    failureWords(error, otherwise),
    !again || isRefusal(error) ? undefined : { label: 'Retry', onPress: () => void again() },
  );
