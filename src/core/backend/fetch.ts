import { rilvaRequest } from '@/core/diagnostics/trail';
import { upload } from './upload';

/** `fetch`, with every failed request noted in the diagnostics trail, and a gateway's error page taken for a lost answer. */
export const rilvaFetch: typeof fetch = async (input, init) => {
  const request = typeof input === 'object' && 'url' in input ? input : null;
  const method = init?.method ?? request?.method ?? 'GET';
  const address = request?.url ?? String(input);
  let response: Response;
  try {
    response = await (init?.body instanceof ArrayBuffer ? upload : fetch)(input, init);
  } catch (error) {
    const cancelled = (error as Error | null)?.name === 'AbortError' || init?.signal?.aborted;
    if (!cancelled) rilvaRequest(method, address);
    throw error;
  }
  const { status } = response;
  // A refused token is part of signing in and out, not a fault.
  const refusedToken = status < 500 && address.includes('/auth/v1/token');
  if (status >= 400 && status !== 401 && !refusedToken) rilvaRequest(method, address, status);
  if (isOfGateway(response)) throw new TypeError(`Network request failed (HTTP ${status})`);
  return response;
};

/** The service before the backend answered in its place: nobody knows whether the request was carried out. */
const isOfGateway = ({ status, headers }: Response) =>
  status === 502 || status >= 504 || (status >= 500 && !headers.get('content-type')?.includes('json'));
