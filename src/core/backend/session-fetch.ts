import { fourTimes } from './twice';
import { afterSilence } from './upload';

/** What the backend says of a token that has run out, or that it no longer takes. */
const REFUSED_TOKEN = ['PGRST301', 'PGRST303'];

/** Two requests at once waited for each other, and the database undid this one whole. */
const UNDONE = '40P01';

/** No request to the database takes so long: the network has swallowed the request or its answer. */
export const LONGEST_ANSWER_MS = 20_000;
/** The same for photos, from when they last moved, and for functions that ask other services. */
export const LONGEST_UPLOAD_MS = 120_000;

/** Browsers refuse requests that outlive their page once 64 KB are on their way; a character takes up to 3 bytes. */
const LASTING_MAX = 65_536 / 3;

const bodyOf = async (response: Response): Promise<Record<string, unknown>> =>
  (await response
    .clone()
    .json()
    .catch(() => null)) ?? {};

/**
 * `fetch` for a phone whose clock may be wrong: by it, a good token can seem to have run out, and one that has run out
 * can seem good.
 */
export function createSessionFetch({
  send,
  renew,
  onRefusal,
}: {
  send: typeof fetch;
  /** The token that has taken the place of the refused one; null when there is none. */
  renew: (refused: string) => Promise<string | null>;
  /** The backend has refused what somebody signed in does. A read that is refused tells of this app alone. */
  onRefusal: () => void;
}): typeof fetch {
  let lasting = 0;

  /** A browser sends it to the end even when somebody closes or reloads the page meanwhile. */
  const sendToTheEnd: typeof fetch = async (input, init) => {
    const size = String(init?.body ?? '').length;
    if (lasting + size > LASTING_MAX) return send(input, init);
    lasting += size;
    try {
      return await send(input, { ...init, keepalive: true });
    } finally {
      lasting -= size;
    }
  };

  return async (input, init) => {
    const address = typeof input === 'object' && 'url' in input ? input.url : String(input);
    if (!address.includes('/rest/v1/')) {
      const carriesMuch = /\/(storage|functions)\/v1\//.test(address);
      const response = await inTime(
        (signal) => send(input, { ...init, signal }),
        carriesMuch ? LONGEST_UPLOAD_MS : LONGEST_ANSWER_MS,
      );
      return address.includes('/auth/v1/') && response.ok ? withoutClockTime(response) : response;
    }
    const isRead = ['GET', 'HEAD'].includes(init?.method ?? 'GET');
    const response = await inTime((signal) =>
      isRead ? fourTimes(() => send(input, { ...init, signal })) : sendToTheEnd(input, { ...init, signal }),
    );
    const { status } = response;
    if ([400, 403, 406].includes(status) && !isRead) onRefusal();
    const code = [401, 500].includes(status) ? String((await bodyOf(response)).code) : '';
    const sendAgain = (headers = init?.headers) =>
      inTime((signal) => (isRead ? send : sendToTheEnd)(input, { ...init, headers, signal }));
    if (code === UNDONE) return sendAgain();
    if (status !== 401 || !REFUSED_TOKEN.includes(code)) return response;

    const headers = new Headers(init?.headers);
    const token = await renew(headers.get('Authorization')?.replace(/^Bearer /, '') ?? '');
    if (!token) return response;
    headers.set('Authorization', `Bearer ${token}`);
    return sendAgain(headers);
  };
}

/** A request that nobody answers is taken back: phones send a few at a time, and those that wait would hold up the rest. */
function inTime(send: (signal: AbortSignal) => Promise<Response>, ms = LONGEST_ANSWER_MS): Promise<Response> {
  const request = new AbortController();
  return new Promise((resolve, reject) => {
    const stopWaiting = afterSilence(ms, () => {
      reject(new TypeError('Network request timed out'));
      request.abort();
    });
    send(request.signal).then(resolve, reject).finally(stopWaiting);
  });
}

/** Without the time of day at which a session ends, the client reckons it from how long the session lasts. */
async function withoutClockTime(response: Response): Promise<Response> {
  const { expires_at, ...session } = await bodyOf(response);
  if (expires_at === undefined || !session.expires_in) return response;
  const { status, headers } = response;
  return new Response(JSON.stringify(session), {
    status,
    headers: { 'Content-Type': headers.get('Content-Type') ?? 'application/json' },
  });
}
