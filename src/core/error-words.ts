import { codeOf, failureWords, isNetworkError, WordedError } from './problems';

/**
 * Makes the function that words the failures of one call: a sentence for each code of the backend, else what
 * `failureWords` says. A code can mean different things in different calls, so each has its own sentences. `ifLost` is
 * for a call that may have gone through without an answer.
 */
export const errorWords =
  (sentences: Record<string, string>, otherwise: string, ifLost = otherwise) =>
  (error: unknown): string =>
    isNetworkError(error)
      ? failureWords(error, ifLost)
      : (sentences[codeOf(error)] ?? failureWords(error, otherwise));

/**
 * Waits for a call; when it fails, throws a sentence for people, with the backend's code and answer behind it. `words`
 * finds that sentence, or is the one that `failureWords` takes.
 */
export async function worded<Answer>(
  call: PromiseLike<Answer>,
  words: string | ((error: unknown) => string),
): Promise<Answer> {
  try {
    return await call;
  } catch (error) {
    if (error instanceof WordedError) throw error;
    throw new WordedError(typeof words === 'string' ? failureWords(error, words) : words(error), error);
  }
}
