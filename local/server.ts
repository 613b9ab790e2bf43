import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { type Backend, readSecrets, type Secrets } from './backend';
import { identify } from './callers';
import { openDatabase } from './database';
import { lockFolder } from './folder-lock';
import { type Answer, type Call, type Caller, Refusal } from './http';
import { createRealtime } from './realtime';
import { type Mounted, mountServices, refuseUnknown } from './services';
import { callersOf } from './transactions';

type ServerOptions = {
  port: number;
  /** The network address to listen on; only this machine reaches the usual one. */
  host?: string;
  /** Where everything is kept; without a folder nothing outlives the server. */
  folder?: string;
  /** Begins anew in that folder. */
  fresh?: boolean;
  /** The built app for the browser, served under all addresses that no service has. */
  app?: string;
};

export type RunningServer = { url: string; backend: Backend; stop(): Promise<void> };

const LARGEST_BODY = 52 * 1024 * 1024;

/** What this machine is called by itself, its emulators, and phones in the same network. */
const OWN_HOST =
  /^(localhost|[\w-]+\.local|(127|10)\.[\d.]+|192\.168\.[\d.]+|172\.(1[6-9]|2\d|3[01])\.[\d.]+|\[::1\])(:\d+)?$/;

const CORS = {
  'access-control-allow-origin': '*',
  'access-control-expose-headers':
    'Content-Range, Content-Location, Location, X-Supabase-Api-Version, X-Relay-Error, Preference-Applied',
};

export async function startServer(options: ServerOptions): Promise<RunningServer> {
  const { port, host = '127.0.0.1', folder, fresh, app } = options;
  const home = folder ?? (await mkdtemp(path.join(tmpdir(), 'hovi-')));
  const lock = await lockFolder(home);
  // By name, so that a mistyped folder loses nothing that is not the backend's.
  const contents = fresh ? ['database', 'files', 'secrets.json'] : [];
  for (const name of contents) await rm(path.join(home, name), { recursive: true, force: true });
  const files = path.join(home, 'files');
  await mkdir(files, { recursive: true });
  const secrets = await readSecrets(home);
  const db = await openDatabase(folder && path.join(home, 'database'));
  const backend: Backend = {
    db,
    asCaller: callersOf(db),
    secrets,
    settings: process.env,
    folder: files,
    origin: '',
  };
  const services = mountServices(backend, app);
  const server = createServer((request, response) => {
    answer(request, backend, services).then(
      (result) => send(response, result, request.method),
      (error) => send(response, { status: 500, body: { message: describeFault(error) } }, request.method),
    );
  });
  // A query holds everything else up. Connections kept for 5 s, as is usual, would then be closed just as their
  // owners send the next request.
  server.keepAliveTimeout = 10 * 60_000;
  const realtime = createRealtime(backend);
  server.on('upgrade', (request, socket, head) => {
    socket.on('error', () => socket.destroy());
    if (request.url?.startsWith('/realtime/v1/websocket?')) realtime.connect(request, socket, head);
    else socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
  });
  await new Promise<void>((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) =>
      reject(
        error.code === 'EADDRINUSE'
          ? new Error(`Port ${port} is taken. Choose another: npm start -- --port ${port + 1}`)
          : error,
      ),
    );
    server.listen(port, host, resolve);
  });
  backend.origin = `http://localhost:${(server.address() as AddressInfo).port}`;

  return {
    url: backend.origin,
    backend,
    async stop() {
      server.close();
      realtime.close();
      server.closeAllConnections();
      await db.close();
      lock.close();
      if (!folder) await rm(home, { recursive: true, force: true });
    },
  };
}

async function answer(request: IncomingMessage, backend: Backend, services: Mounted[]): Promise<Answer> {
  if (request.method === 'OPTIONS') {
    return {
      status: 204,
      headers: {
        'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE, OPTIONS',
        'access-control-allow-headers': request.headers['access-control-request-headers'] ?? '*',
        'access-control-max-age': '86400',
      },
    };
  }
  const [address = '/', search = ''] = split(request.url ?? '/', '?');
  const mounted =
    services.find(({ prefix }) => address === prefix || address.startsWith(`${prefix}/`)) ?? services.at(-1)!;
  try {
    // Addresses of photos and the issuer of sessions come from it, so a forged one could lead others elsewhere.
    if (!OWN_HOST.test(request.headers.host ?? '')) {
      return mounted.fault(421, 'wrong_host', 'This backend serves its own machine and network only.');
    }
    const query = new URLSearchParams(search);
    const caller = callerOf(request, query, backend.secrets, mounted);
    if ('status' in caller) return caller;
    const body = await readBody(request);
    if (!body) return mounted.fault(413, 'payload_too_large', 'The request is too large.');
    const call: Call = {
      method: request.method ?? 'GET',
      path: address.slice(mounted.prefix.length + 1),
      query,
      headers: request.headers as Call['headers'],
      body,
      caller,
      origin: `http://${request.headers.host}`,
    };
    return await mounted.service(call);
  } catch (error) {
    if (error instanceof Refusal) return error.answer;
    if (error instanceof URIError)
      return mounted.fault(400, 'bad_request', 'The address is not well formed.');
    return mounted.fault(500, 'unexpected_failure', describeFault(error));
  }
}

/** Faults of the server itself go to its own output; the caller learns only that there was one. */
function describeFault(error: unknown): string {
  console.error(error);
  return 'The local backend failed at this request; its output says why.';
}

function callerOf(
  request: IncomingMessage,
  query: URLSearchParams,
  secrets: Secrets,
  { open, fault }: Mounted,
): Caller | Answer {
  const key = (request.headers.apikey as string | undefined) ?? query.get('apikey');
  const bearer = /^Bearer\s+(\S+)$/i.exec(request.headers.authorization ?? '')?.[1];
  query.delete('apikey');
  if (!key && !open) return refuseUnknown('no key', fault);
  const caller = identify(key, bearer, secrets);
  if (typeof caller !== 'string') return caller;
  return caller === 'no key' ? { role: 'anon', claims: {} } : refuseUnknown(caller, fault);
}

async function readBody(request: IncomingMessage): Promise<Buffer | null> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    // What follows is read and dropped, so that the caller gets to read the refusal.
    if (size <= LARGEST_BODY) chunks.push(chunk);
    else chunks.length = 0;
  }
  return size <= LARGEST_BODY ? Buffer.concat(chunks) : null;
}

function send(response: ServerResponse, { status, headers, body }: Answer, method?: string): void {
  if (response.destroyed) return;
  const raw = typeof body === 'string' || Buffer.isBuffer(body);
  const content = body == null ? '' : raw ? body : JSON.stringify(body);
  const type = typeof body === 'string' ? 'text/plain; charset=utf-8' : 'application/json; charset=utf-8';
  response.writeHead(status, {
    ...CORS,
    ...(content.length > 0 && { 'content-type': Buffer.isBuffer(body) ? 'application/octet-stream' : type }),
    ...(status !== 204 && status !== 304 && { 'content-length': Buffer.byteLength(content) }),
    ...headers,
  });
  response.end(method === 'HEAD' ? undefined : content);
}

function split(text: string, at: string): [string, string] {
  const index = text.indexOf(at);
  return index < 0 ? [text, ''] : [text.slice(0, index), text.slice(index + 1)];
}
