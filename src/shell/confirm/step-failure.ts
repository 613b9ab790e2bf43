import { failureWords, isNetworkError } from '@/core/problems';

/** What a question says when its step has failed. */
export const stepFailure = (error: unknown): string =>
  failureWords(error, isNetworkError(error) ? 'That may not have worked.' : 'That didn’t work. Try again.');
