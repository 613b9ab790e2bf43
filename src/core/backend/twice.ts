import { isNetworkError } from '@/core/problems';

/** Whoever has waited longer for nothing has no good network to try again on. */
const SOON_MS = 5000;

/**
 * For what bears repeating: reads, and saves under an id made here. One lost answer is not the end of it. Without any
 * network the second try fails as soon as the first.
 */
export async function twice<Answer>(call: () => PromiseLike<Answer>): Promise<Answer> {
  const began = Date.now();
  try {
    return await call();
  } catch (error) {
    if (!isNetworkError(error) || Date.now() - began > SOON_MS) throw error;
    return call();
  }
}
