import { existsSync, readFileSync } from 'node:fs';
import Module from 'node:module';
import path from 'node:path';
import WebSocket from 'ws';

export type Handler = (request: Request) => Response | Promise<Response>;

/** The little of Deno that edge functions use. */
declare global {
  const Deno: {
    env: { get(name: string): string | undefined };
    serve(handler: Handler): void;
  };
}

export const FUNCTIONS = path.join(__dirname, '../../supabase/functions');

let served: Handler | undefined;

/** Gives this process what the hosted service's runtime has. */
export function provideDeno(environment: () => Record<string, string | undefined>): void {
  Object.assign(globalThis, {
    WebSocket: globalThis.WebSocket ?? WebSocket,
    Deno: {
      env: { get: (name: string) => environment()[name] },
      serve: (handler: Handler) => {
        served = handler;
      },
    },
    EdgeRuntime: { waitUntil: (work: Promise<unknown>) => void work.catch(console.error) },
  });
  resolveLikeDeno();
}

/** Loads a function's file; what it hands to `Deno.serve` answers its requests. */
export function loadFunction(name: string): Handler {
  served = undefined;
  require(path.join(FUNCTIONS, name, 'index.ts'));
  if (!served) throw new Error(`supabase/functions/${name}/index.ts serves nothing`);
  return served;
}

/** Names of packages go through the functions' import map, `npm:zod@4` is the installed `zod`. */
function resolveLikeDeno(): void {
  const loader = Module as unknown as {
    _resolveFilename(request: string, parent?: { filename?: string }, ...rest: unknown[]): string;
  };
  const resolve = loader._resolveFilename;
  const imports = readImportMap();
  loader._resolveFilename = (request, parent, ...rest) => {
    const asked = parent?.filename?.startsWith(FUNCTIONS + path.sep) ? mapImport(request, imports) : request;
    return resolve.call(loader, asked, parent, ...rest);
  };
}

function readImportMap(): Record<string, string> {
  const file = path.join(FUNCTIONS, 'deno.json');
  return existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')).imports ?? {}) : {};
}

export function mapImport(request: string, imports: Record<string, string>): string {
  // The longest name wins; one that ends in a slash stands for all below it.
  const key = Object.keys(imports)
    .filter((name) => name === request || (name.endsWith('/') && request.startsWith(name)))
    .sort((a, b) => b.length - a.length)[0];
  const target = key === undefined ? request : imports[key] + request.slice(key.length);
  if (target.startsWith('./') || target.startsWith('../')) {
    return key === undefined ? target : path.join(FUNCTIONS, target);
  }
  return target.replace(/^npm:\/?((?:@[^/]+\/)?[^/@]+)(@[^/]+)?/, '$1');
}
