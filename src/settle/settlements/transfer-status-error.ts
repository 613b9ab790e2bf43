import { CONNECTION_LINE, isNetworkError } from '@/core/problems';

/** What the user reads when a payment could not be marked; without an error the backend refused in silence. */
export function transferStatusError(error: { code?: unknown } | null, refusal: string): string {
  if (!error) return refusal;
  if (isNetworkError(error)) return `That didn’t save. ${CONNECTION_LINE}`;
  const refused = typeof error.code === 'string' && /^(WV\d{3}|42501)$/.test(error.code);
  return refused ? refusal : 'That didn’t save. Try again.';
}
