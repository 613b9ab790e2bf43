import { readFile } from 'node:fs/promises';
import path from 'node:path';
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

  async function file(name: string): Promise<Answer | null> {
    const full = path.join(root, name);
    if (!full.startsWith(root + path.sep)) return null;
    const body = await readFile(full).catch(() => null);
    if (!body) return null;
    return {
      status: 200,
      headers: {
        'content-type': TYPES[path.extname(full)] ?? 'application/octet-stream',
        // A file that carries a hash of its content in its name never changes.
        'cache-control': /[-.][0-9a-f]{32}\.\w+$/.test(name)
          ? 'public, max-age=31536000, immutable'
          : 'no-cache',
      },
      body,
    };
  }

  return async ({ method, path: requested }) => {
    if (method !== 'GET' && method !== 'HEAD')
      return { status: 405, body: { message: 'Method not allowed' } };
    const found = requested ? await file(decodeURIComponent(requested)) : null;
    // A missing file must not answer with the page: the browser would read it as a script or a picture.
    if (!found && path.extname(requested)) return { status: 404, body: { message: 'Not found' } };
    return (
      found ?? (await file('index.html')) ?? { status: 404, body: { message: 'The app is not built yet.' } }
    );
  };
}
