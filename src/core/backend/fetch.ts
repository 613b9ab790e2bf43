import { rilvaRequest } from '@/core/diagnostics/trail';

/** `fetch`, with every failed request noted in the diagnostics trail. */
export const rilvaFetch: typeof fetch = async (input, init) => {
  const request = typeof input === 'object' && 'url' in input ? input : null;
  const method = init?.method ?? request?.method ?? 'GET';
  const address = request?.url ?? String(input);
  let response: Response;
  try {
    response = await fetch(input, init);
  } catch (error) {
    const cancelled = (error as Error | null)?.name === 'AbortError' || init?.signal?.aborted;
    if (!cancelled) rilvaRequest(method, address);
    throw error;
  }
  const { status } = response;
  // A refused token is part of signing in and out, not a fault.
  const refusedToken = status < 500 && address.includes('/auth/v1/token');
  if (status >= 400 && status !== 401 && !refusedToken) rilvaRequest(method, address, status);
  return response;
};
