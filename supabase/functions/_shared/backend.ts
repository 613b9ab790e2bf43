import { createClient } from '@supabase/supabase-js';
import { Refusal } from './refusal.ts';

export const secretKey: string = JSON.parse(Deno.env.get('SUPABASE_SECRET_KEYS')!).default;

/** The backend with all rights: whoever asks it must know first that the caller may. */
export const backend = createClient(Deno.env.get('SUPABASE_URL')!, secretKey, {
  auth: { persistSession: false, autoRefreshToken: false },
});

type Result<T> = { data: T; error: { code?: string; message: string } | null };

/** What the backend answers; its refusals keep their sentences, faults do not reach the phone. */
export async function given<T>(request: PromiseLike<Result<T>>): Promise<NonNullable<T>> {
  const { data, error } = await request;
  if (!error) return data as NonNullable<T>;
  const status = statusOf(error.code);
  throw status ? new Refusal(status, error.message) : new Error(`${error.code}: ${error.message}`);
}

/** Calls a function of the backend that is there for edge functions alone. */
export const ask = async <T>(name: `svc_${string}`, args: object = {}): Promise<T> =>
  given(backend.rpc(name, args));

function statusOf(code: string | undefined): number | null {
  if (code === '42501') return 403;
  const own = /^PT(4\d\d)$/.exec(code ?? '');
  if (own) return Number(own[1]);
  return /^W[A-Z]\d{3}$/.test(code ?? '') ? 400 : null;
}

/** Counts this call and refuses it when there were too many. */
export async function limit(key: string, most: number, seconds: number): Promise<void> {
  const allowed = await ask<boolean>('svc_limit', { p_key: key, p_most: most, p_seconds: seconds });
  if (!allowed) throw new Refusal(429, 'Too many tries — wait a little and try again.');
}
