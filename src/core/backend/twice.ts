import { isNetworkError } from '@/core/problems';

/** Whoever has waited longer for nothing has no good network to try again on. */
const SOON_MS = 5000;

/**
 * For what bears repeating: saves under an id made here, and changes that come to the same. One lost answer is not the
 * end of it. Without any network the second try fails as soon as the first.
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

/** For reads. A page needs so many that on a bad network one of them would often lose both its tries. */
export const fourTimes = <Answer>(read: () => PromiseLike<Answer>): Promise<Answer> =>
  twice(() => twice(read));
