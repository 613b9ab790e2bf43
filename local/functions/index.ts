/*
 * Answers each call by running, in this process, the edge function that the first part of the path
 * names. A function is loaded at its first use and its handler kept, for calls and timed jobs
 * alike. `Deno` has to be provided before that, because a function hands over its handler while it
 * loads. What throws on the way is logged and becomes an answer with an error status.
 */
import { existsSync } from 'node:fs';
import path from 'node:path';
import type { Backend } from '../backend';
import type { Answer, Call, Service } from '../http';
import { FUNCTIONS, type Handler, loadFunction, provideDeno } from './deno';
import { environmentOf } from './environment';
import { startJobs } from './jobs';

/**
 * No dot, slash or leading underscore: a name can't lead out of the functions' folder, and
 * `_shared` gets a 404.
 */
const NAME = /^[a-z][a-z0-9-]*$/;

/** Runs the edge functions of `supabase/functions` as they are. */
export function createFunctions(backend: Backend): Service {
  // A name gets in only once its file has loaded. By that the catch in `run` tells a failed start
  // (503) from a failed request (500).
  const loaded = new Map<string, Handler>();
  provideDeno(() => environmentOf(backend));

  const exists = (name: string) => NAME.test(name) && existsSync(path.join(FUNCTIONS, name, 'index.ts'));

  async function run(name: string, request: Request): Promise<Answer> {
    if (!exists(name)) return failure(404, 'NOT_FOUND', 'Requested function was not found');
    try {
      const handler = loaded.get(name) ?? loadFunction(name);
      loaded.set(name, handler);
      const response = await handler(request);
      return {
        status: response.status,
        headers: Object.fromEntries(response.headers as unknown as Iterable<[string, string]>),
        body: Buffer.from(await response.arrayBuffer()),
      };
    } catch (error) {
      console.error(`supabase/functions/${name}:`, error);
      return loaded.has(name)
        ? failure(500, 'WORKER_ERROR', 'Function exited due to an error (please check logs)')
        : failure(503, 'BOOT_ERROR', 'Function failed to start (please check logs)');
    }
  }

  // Like the hosted database's schedule: the function `jobs` does what needs files or pushes, SQL the rest.
  startJobs(async (job) => {
    if (backend.db.closed) return;
    if (job === 'purge' || job === 'remind') {
      await backend.db.query(`select public.svc_${job}()`);
    } else if (exists('jobs')) {
      const headers = { apikey: backend.secrets.secretKey, 'content-type': 'application/json' };
      const body = JSON.stringify({ job });
      // `run` turns a failure of the function into an answer, which is dropped here, so the other
      // jobs of that minute still get their turn.
      await run('jobs', new Request(`${backend.origin}/jobs`, { method: 'POST', headers, body }));
    }
  });

  return (call) => run(call.path.split('/')[0] ?? '', requestOf(call));
}

const failure = (status: number, code: string, message: string): Answer => ({
  status,
  body: { code, message },
});

/**
 * A `Request` with method GET or HEAD throws when it is given a body, even an empty one. Headers
 * whose value is not a single string are left out.
 */
function requestOf({ method, path: address, query, headers, body, origin }: Call): Request {
  const search = query.size ? `?${query}` : '';
  return new Request(`${origin}/${address}${search}`, {
    method,
    headers: Object.entries(headers).filter(
      (entry): entry is [string, string] => typeof entry[1] === 'string',
    ),
    body: method === 'GET' || method === 'HEAD' ? undefined : new Uint8Array(body),
  });
}
