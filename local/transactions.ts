import { type PGlite, protocol } from '@electric-sql/pglite';
import type { Asking, Backend } from './backend';

/** `Backend.asCaller` for this database. */
export const callersOf =
  (db: PGlite): Backend['asCaller'] =>
  (request, run) =>
    db.transaction(async (tx) => {
      await runStatements(db, [settingsOf(request)]);
      return run(tx);
    });

/** Makes the open transaction the caller's. */
export function settingsOf(request: Asking): Statement {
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
