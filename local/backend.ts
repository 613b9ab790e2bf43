import { randomBytes } from 'node:crypto';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { PGlite, Transaction } from '@electric-sql/pglite';
import type { Call } from './http';

/** What every service of the local backend is given. */
export type Backend = {
  /**
   * The embedded database, as its owner. It has one connection: a query made on `db` while `asCaller` or
   * `db.transaction` runs waits for that to end, so inside of them use only the transaction they hand over.
   */
  db: PGlite;
  /**
   * Runs in one transaction with the caller's role and claims, so that row rights hold as on the hosted
   * service. Whatever `run` throws rolls everything back.
   */
  asCaller<T>(call: Asking, run: (tx: Transaction) => Promise<T>): Promise<T>;
  secrets: Secrets;
  /** Settings of outside services (MAIL_URL, READER_KEY …) from the environment; without one its stand-in serves. */
  settings: Readonly<Record<string, string | undefined>>;
  /** Where services keep files, each in a folder of its own name. It exists, and lives as long as the database. */
  folder: string;
  /** The address of this server, without a slash at the end. Phones may use another: see `Call.origin`. */
  origin: string;
};

/** What the database is told of a request. */
export type Asking = Pick<Call, 'caller'> &
  Partial<Pick<Call, 'method' | 'path' | 'headers'>> & { readOnly?: boolean };

export type Secrets = {
  /** Signs the tokens of sessions, id tokens and signed addresses. */
  jwt: string;
  /** The key that acts as `service_role`. */
  secretKey: string;
};

/** The key that apps carry. It names the project and opens nothing by itself. */
export const PUBLISHABLE_KEY = 'sb_publishable_local';

/** The secrets of this folder, made at random the first time. */
export async function readSecrets(folder: string): Promise<Secrets> {
  const file = path.join(folder, 'secrets.json');
  const kept = await readFile(file, 'utf8').catch((error: NodeJS.ErrnoException) => {
    if (error.code === 'ENOENT') return null;
    throw error;
  });
  if (kept) return JSON.parse(kept) as Secrets;
  const secrets = {
    jwt: randomBytes(32).toString('base64url'),
    secretKey: `sb_secret_${randomBytes(24).toString('base64url')}`,
  };
  await mkdir(folder, { recursive: true });
  await writeFile(file, JSON.stringify(secrets), { mode: 0o600 });
  return secrets;
}
