import { codeOf, failureWords, isNetworkError } from '@/core/problems';
import { transferRefusal } from '@/money/transfer-refusal';

const MOVED_ON = 'WV008';

/** What the user reads when a payment could not be marked; without an error the backend refused in silence. */
export function transferStatusError(error: unknown, refusal: string): string {
  if (!error) return refusal;
  if (isNetworkError(error)) return failureWords(error, 'That may not have saved.');
  if (codeOf(error) === MOVED_ON) return transferRefusal({ code: MOVED_ON }) ?? refusal;
  return /^(WV\d{3}|42501)$/.test(codeOf(error))
    ? refusal
    : failureWords(error, 'That didn’t save. Try again.');
}
