/** The database or the service before it could not take the request; SQLSTATE classes and the REST layer's own. */
const NETWORK_CODES = /^(53300|57P0[123]|08[0-9A-Z]{3}|PGRST0\d\d)$/;

/** Whether a save failed for the network, so that it may go into the offline queue and be sent again. */
export function isNetworkError(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false;
  const { code, name, message } = error as { code?: unknown; name?: unknown; message?: unknown };
  if (typeof code === 'string' && code) return NETWORK_CODES.test(code);
  if (typeof code === 'number') return false;
  if (name === 'TypeError') return true;
  return typeof message === 'string' && /network|fetch|timeout|offline/i.test(message);
}
