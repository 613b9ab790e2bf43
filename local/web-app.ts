import { readFile } from 'node:fs/promises';
import path from 'node:path';
import { promisify } from 'node:util';
import { gzip } from 'node:zlib';
import type { Answer, Service } from './http';

const TYPES: Record<string, string> = {
  '.css': 'text/css; charset=utf-8',
  '.gif': 'image/gif',
  '.gz': 'application/gzip',
  '.html': 'text/html; charset=utf-8',
  '.ico': 'image/x-icon',
  '.jpg': 'image/jpeg',
  '.js': 'text/javascript; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.otf': 'font/otf',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.ttf': 'font/ttf',
  '.txt': 'text/plain; charset=utf-8',
  '.wasm': 'application/wasm',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};

/** The app for the browser: from the folder it was built into, or from a bundler that runs at an address. */
export const createWebApp = (source: string): Service =>
  /^https?:/.test(source) ? serveBundler(source) : serveFolder(source);

function serveBundler(address: string): Service {
  return async ({ method, path: requested, query, headers }) => {
    // The bundler looks for a file there; the app has a screen.
    const page = requested === 'assets' ? '' : requested;
    const response = await fetch(`${address}/${page}?${query}`, {
      method,
      headers: { accept: headers.accept ?? '*/*', 'user-agent': headers['user-agent'] ?? '' },
    });
    return {
      status: response.status,
      headers: { 'content-type': response.headers.get('content-type') ?? 'application/octet-stream' },
      body: Buffer.from(await response.arrayBuffer()),
    };
  };
}

/** Its files, and its one page under every other address. */
function serveFolder(folder: string): Service {
  const root = path.resolve(folder);

  /** Packed once; only names that carry a hash of the content are asked for here. */
  const packed = new Map<string, Promise<Buffer>>();

  async function file(name: string, packs: boolean): Promise<Answer | null> {
    const full = path.join(root, name);
    if (!full.startsWith(root + path.sep)) return null;
    const body = await readFile(full).catch(() => null);
    if (!body) return null;
    // A file that carries a hash of its content in its name never changes.
    const lasts = /[-.][0-9a-f]{32}\.\w+$/.test(name);
    const headers = {
      'content-type': TYPES[path.extname(full)] ?? 'application/octet-stream',
      'cache-control': lasts ? 'public, max-age=31536000, immutable' : 'no-cache',
    };
    if (!packs || !lasts || !/\.(js|css)$/.test(name)) return { status: 200, headers, body };
    const small = packed.get(name) ?? promisify(gzip)(body);
    packed.set(name, small);
    return { status: 200, headers: { ...headers, 'content-encoding': 'gzip' }, body: await small };
  }

  return async ({ method, path: requested, headers }) => {
    const packs = /\bgzip\b/.test(String(headers['accept-encoding'] ?? ''));
    if (method !== 'GET' && method !== 'HEAD')
      return { status: 405, body: { message: 'Method not allowed' } };
    const found = requested ? await file(decodeURIComponent(requested), packs) : null;
    // A missing file must not answer with the page: the browser would read it as a script or a picture.
    if (!found && path.extname(requested)) return { status: 404, body: { message: 'Not found' } };
    return (
      found ??
      (await file('index.html', packs)) ?? { status: 404, body: { message: 'The app is not built yet.' } }
    );
  };
}
