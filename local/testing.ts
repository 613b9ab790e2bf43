// For tests and journeys: a backend of their own, and people with accounts in it.
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import path from 'node:path';
import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import WebSocket from 'ws';

export type RunningBackend = {
  url: string;
  /** The public key that apps carry. */
  key: string;
  /** The key that may do everything. */
  secret: string;
  /** Ends it in good order, or with SIGKILL as a lost battery would. */
  stop(signal?: 'SIGKILL'): Promise<void>;
};

/** Starts an empty backend in a process of its own, on a free port; with a folder it finds its data again. */
export async function startBackend(options: { folder?: string; app?: string } = {}): Promise<RunningBackend> {
  const args = ['--port', '0', ...(options.folder ? ['--data', options.folder] : ['--memory'])];
  if (options.app) args.push('--app', options.app);
  const child = spawn(process.execPath, ['--import', 'tsx', path.join(__dirname, 'main.ts'), ...args], {
    cwd: path.join(__dirname, '..'),
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  });
  const ended = new Promise<void>((resolve) => child.once('exit', () => resolve()));
  const ready = new Promise<Omit<RunningBackend, 'stop'>>((resolve) =>
    child.once('message', resolve as never),
  );
  const started = await Promise.race([ready, ended]);
  if (!started) throw new Error('The local backend did not start; its output above says why.');
  return {
    ...started,
    stop(signal) {
      child.kill(signal);
      return ended;
    },
  };
}

/** Somebody with an account of their own, signed in. */
export type TestPerson = { id: string; name: string; email: string; client: SupabaseClient };

/** A new account in the backend of this test run. */
export async function newPerson(name = 'Ada', email = newAddress(name)): Promise<TestPerson> {
  const client = stranger();
  return { id: await signIn(client, { name, email }), name, email, client };
}

/** Signs a client in with the secret key's help, on any backend; an address without an account gets one. */
export async function signIn(
  { auth }: Pick<SupabaseClient, 'auth'>,
  { name, email }: Pick<TestPerson, 'name' | 'email'>,
): Promise<string> {
  const link = await service().auth.admin.generateLink({
    type: 'magiclink',
    email,
    options: { data: { full_name: name } },
  });
  if (link.error) throw link.error;
  const { hashed_token } = link.data.properties;
  const { data, error } = await auth.verifyOtp({ type: 'email', token_hash: hashed_token });
  if (error || !data.user) throw error ?? new Error('Signing in gave no person.');
  return data.user.id;
}

const newAddress = (name: string) =>
  `${name.toLowerCase().replace(/[^a-z0-9]+/g, '.')}.${randomUUID().slice(0, 8)}@example.com`;

/** Somebody who is not signed in. */
export const stranger = () => connect(running('HOVI_BACKEND_KEY'));

/** The backend's own helper, whom no row policy stops. */
export const service = () => connect(running('HOVI_BACKEND_SECRET'));

/** What the account chooser of the local sign-in page would hand the app. For a `localTest`. */
export async function idTokenFor(name: string, email: string): Promise<string> {
  const response = await fetch(`${running('HOVI_BACKEND_URL')}/local/id-token`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ name, email }),
  });
  if (!response.ok) throw new Error(`The local sign-in answered ${response.status}.`);
  return ((await response.json()) as { id_token: string }).id_token;
}

function connect(key: string): SupabaseClient {
  return createClient(running('HOVI_BACKEND_URL'), key, {
    auth: { persistSession: false, autoRefreshToken: false, detectSessionInUrl: false },
    realtime: { transport: WebSocket as never },
  });
}

function running(name: 'HOVI_BACKEND_URL' | 'HOVI_BACKEND_KEY' | 'HOVI_BACKEND_SECRET'): string {
  const value = process.env[name];
  if (!value) throw new Error(`${name} is missing: only live tests have a backend.`);
  return value;
}

/** What the stand-ins of mail and push delivery got for an address or a phone, newest first. For a `localTest`. */
export async function outbox(page: 'mailbox' | 'pushes', to: string): Promise<Record<string, string>[]> {
  const address = `${process.env.HOVI_BACKEND_URL}/local/${page}?to=${encodeURIComponent(to)}`;
  return (await fetch(address, { headers: { accept: 'application/json' } })).json();
}
