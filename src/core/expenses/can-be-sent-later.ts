import { isNetworkError } from '@/core/problems';

/** The session was too old; it is renewed by itself. */
const SESSION_EXPIRED = /^PGRST30[13]$/;

/**
 * Whether a failed save may wait in the offline queue and be sent again. Only a refusal with a code of the backend
 * ends that: whatever else came back, the expense may be stored, and "Discard" must not be offered for it.
 */
export function canBeSentLater(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false;
  const { code, status } = error as { code?: unknown; status?: unknown };
  // Files are refused by a status alone.
  if (!code && typeof status === 'number' && status >= 400 && status < 500) return false;
  return !code || isNetworkError(error) || SESSION_EXPIRED.test(String(code));
}
