import { randomBytes } from 'node:crypto';
import { mkdir, readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { type PGlite, protocol, type Transaction } from '@electric-sql/pglite';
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
  asCaller<T>(call: Request, run: (tx: Transaction) => Promise<T>): Promise<T>;
  secrets: Secrets;
  /** Settings of outside services (MAIL_URL, READER_KEY …) from the environment; without one its stand-in serves. */
  settings: Readonly<Record<string, string | undefined>>;
  /** Where services keep files, each in a folder of its own name. It exists, and lives as long as the database. */
  folder: string;
  /** The address of this server, without a slash at the end. Phones may use another: see `Call.origin`. */
  origin: string;
};

type Request = Pick<Call, 'caller'> &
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

/** `asCaller` for a database: see the type above. */
export const callersOf =
  (db: PGlite): Backend['asCaller'] =>
  (request, run) =>
    db.transaction(async (tx) => {
      await runStatements(db, [settingsOf(request)]);
      return run(tx);
    });

/** Makes the open transaction the caller's. */
export function settingsOf(request: Request): Statement {
  const { caller, method = 'POST', path: requested = '', headers = {}, readOnly = false } = request;
  return {
    sql: `select set_config('search_path', 'public, extensions', true), set_config('role', $1, true),
      set_config('request.jwt.claims', $2, true), set_config('request.method', $3, true),
      set_config('request.path', $4, true), set_config('request.headers', $5, true),
      set_config('transaction_read_only', $6, true)`,
    parameters: [
      caller.role,
      JSON.stringify(caller.claims),
      method,
      requested,
      JSON.stringify(headers),
      readOnly ? 'on' : 'off',
    ],
  };
}

export type Statement = { sql: string; parameters: string[] };

/** Runs statements inside an open transaction, in one step where `query` takes seven for each. */
export const runStatements = (db: PGlite, statements: Statement[]) =>
  send(db, [...statements.flatMap(messagesOf), protocol.serialize.sync()]);

/** A transaction of its own in one step, for what nobody wants to undo afterwards. */
export const runAlone = (db: PGlite, statements: Statement[]) =>
  // After a fault the database skips everything up to `sync`, and then `commit` ends the transaction all the same.
  db._runExclusiveTransaction(() =>
    send(db, [
      protocol.serialize.query('begin'),
      ...statements.flatMap(messagesOf),
      protocol.serialize.sync(),
      protocol.serialize.query('commit'),
    ]),
  );

/** Parameters go as texts; the database finds their types where they stand. */
const messagesOf = ({ sql, parameters }: Statement) => [
  protocol.serialize.parse({ text: sql }),
  protocol.serialize.bind({ values: parameters }),
  protocol.serialize.execute({}),
];

/** The values of the last statement's row as texts; none if it found no row. */
async function send(db: PGlite, messages: Uint8Array[]): Promise<(string | null)[]> {
  const answers = await db.execProtocolStream(Buffer.concat(messages));
  const last = answers.findLastIndex(({ name }) => name === 'bindComplete');
  const row = answers.slice(last).find(({ name }) => name === 'dataRow');
  return (row as { fields?: (string | null)[] } | undefined)?.fields ?? [];
}
