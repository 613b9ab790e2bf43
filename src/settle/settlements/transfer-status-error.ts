import { failureWords, isNetworkError } from '@/core/problems';

/** What the user reads when a payment could not be marked; without an error the backend refused in silence. */
export function transferStatusError(error: { code?: unknown } | null, refusal: string): string {
  if (!error) return refusal;
  const refused = typeof error.code === 'string' && /^(WV\d{3}|42501)$/.test(error.code);
  if (isNetworkError(error)) return failureWords(error, 'That may not have saved.');
  return refused ? refusal : failureWords(error, 'That didn’t save. Try again.');
}
