import { type Answer, type Call, Refusal } from '../http';

const VERSION_HEADER = 'x-supabase-api-version';
const NEW_SHAPE_SINCE = '2024-01-01';

/** What went wrong, still without the shape that the caller's version of the client reads. */
export class AuthFailure extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

/** Faults of an identity provider's token leave in a shape of their own. */
export const providerFailure = (description: string) =>
  new Refusal({ status: 400, body: { error: 'invalid request', error_description: description } });

/** The header that tells the client which shape an error has. */
export const versionHeaders = (call: Call): Record<string, string> =>
  readsNewShape(call) ? { [VERSION_HEADER]: NEW_SHAPE_SINCE } : {};

export function answerFailure(call: Call, { status, code, message }: AuthFailure): Answer {
  return {
    status,
    headers: versionHeaders(call),
    body: readsNewShape(call) ? { code, message } : { code: status, error_code: code, msg: message },
  };
}

const readsNewShape = (call: Call) => (call.headers[VERSION_HEADER] ?? '') >= NEW_SHAPE_SINCE;
