import { failureWords } from '@/core/problems';

/** What a question says when its step has failed. */
export const stepFailure = (error: unknown): string => failureWords(error, 'That didn’t work. Try again.');
