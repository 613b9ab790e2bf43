/*
 * Puts the HTTP side around a single callback. serve finds out which account asks, reads the JSON
 * body and passes both on; serveJson beneath it turns the returned object into JSON and whatever
 * is thrown into an error answer. The account is settled before the body is read, so a request
 * that lacks both gets a 401 and not a 400.
 */
import { backend, given } from './backend.ts';
import { Refusal } from './refusal.ts';

export type Question = {
  /** The account that asks. */
  caller: string;
  body: Record<string, unknown>;
};

const CORS = {
  'access-control-allow-origin': '*',
  'access-control-allow-headers': 'authorization, x-client-info, apikey, content-type',
};

/** Answers the questions of signed-in people, sent as JSON. */
export function serve(answer: (question: Question) => Promise<object>): void {
  serveJson(async (request) => {
    const caller = await callerOf(request);
    return answer({ caller, body: await bodyOf(request) });
  });
}

/** Sends what `answer` gives, or its refusal as `{error}`. */
export function serveJson(answer: (request: Request) => Promise<object>): void {
  Deno.serve(async (request) => {
    // A browser's preflight carries no token, so it is answered before the callback could refuse
    // it.
    if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers: CORS });
    try {
      return Response.json(await answer(request), { headers: CORS });
    } catch (error) {
      const refused = error instanceof Refusal;
      if (!refused) console.error(error);
      const sentence = refused ? error.message : 'Something went wrong. Try again.';
      return Response.json({ error: sentence }, { status: refused ? error.status : 500, headers: CORS });
    }
  });
}

async function callerOf(request: Request): Promise<string> {
  const token = request.headers.get('authorization')?.replace(/^Bearer\s+/i, '');
  const { data } = token ? await backend.auth.getUser(token) : { data: { user: null } };
  if (data.user) {
    // A valid token is not enough: the profile must exist and not be marked as deleted, so a token
    // that outlives its account ends in the 401 below.
    const people = backend.from('profiles').select('id').eq('id', data.user.id).is('deleted_at', null);
    if ((await given(people)).length) return data.user.id;
  }
  throw new Refusal(401, 'Sign in to go on.');
}

export async function bodyOf(request: Request): Promise<Record<string, unknown>> {
  const body = await request.json().catch(() => null);
  // Broken JSON has become null and is refused here, as are a bare number or text. An array
  // passes, and named fields read from it are undefined.
  if (typeof body !== 'object' || body === null) throw new Refusal(400, 'That request was not understood.');
  return body;
}
