import type { PGlite } from '@electric-sql/pglite';
import type { Backend } from '../backend';
import type { Answer, Call, Service } from '../http';
import { runAlone, runStatements, settingsOf } from '../transactions';
import { type Catalogue, findRoutine, findTable, type Routine, readCatalogue, type Table } from './catalogue';
import { answerFault, isDatabaseFault, refuse } from './errors';
import { parseQuery, type Query, type Read } from './query';
import { columnsRead, Statement } from './sql';

/** Wishes of the `Prefer` and `Accept` headers. */
type Wishes = {
  returning: boolean;
  counted: boolean;
  single: boolean;
  conflict: 'merge' | 'ignore' | null;
  mostAffected: number;
};

type Outcome = {
  body: string | null;
  rows: number;
  total: number | null;
  merged: number;
  status: string | null;
  headers: string | null;
};

/** The tables and functions of the schema `public`, each request with the rights of whoever asks. */
export function createRest({ db }: Backend): Service {
  let catalogue: Promise<Catalogue> | undefined;
  // As on the hosted service: notify pgrst, 'reload schema'
  const listening = db.listen('pgrst', () => {
    catalogue = undefined;
  });

  return async (call) => {
    await listening;
    catalogue ??= readCatalogue(db);
    try {
      return await answer(call, await catalogue, db);
    } catch (error) {
      if (isDatabaseFault(error)) return answerFault(error, call.caller.role);
      throw error;
    }
  };
}

async function answer(call: Call, catalogue: Catalogue, db: PGlite): Promise<Answer> {
  const schema = call.headers['accept-profile'] ?? call.headers['content-profile'] ?? 'public';
  if (schema !== 'public') {
    throw refuse(
      406,
      'PGRST106',
      `Invalid schema: ${schema}`,
      null,
      'Only the following schemas are exposed: public',
    );
  }
  const [name = '', ...more] = call.path.split('/').map(decodeURIComponent);
  if (name === 'rpc' && more.length === 1) return callRoutine(call, catalogue, more[0]!, db);
  if (!name || more.length > 0) throw refuse(404, 'PGRST125', 'Invalid path specified in request URL');
  const table = findTable(catalogue, name);
  const query = parseQuery(call.query);
  const wishes = readWishes(call);
  const statement = new Statement(catalogue);
  const reading = call.method === 'GET' || call.method === 'HEAD';
  const sql = reading
    ? statementFor(statement, query.read, table, wishes)
    : writeFor(statement, call, query, table, wishes, catalogue);
  return run(db, { ...call, readOnly: reading }, sql, statement, (outcome) =>
    reading ? answerRead(outcome, query.read, wishes) : answerWrite(outcome, call.method, wishes),
  );
}

function statementFor(statement: Statement, read: Read, table: Table, { counted, single }: Wishes): string {
  const source = statement.tableSource(table);
  const total = counted ? `(${statement.count(read, source)})` : 'null';
  return outcomeOf(`(${statement.read(read, source)})`, single, total);
}

function writeFor(
  statement: Statement,
  call: Call,
  { read, columns, onConflict }: Query,
  table: Table,
  wishes: Wishes,
  catalogue: Catalogue,
): string {
  const returning = wishes.returning ? columnsRead(read, table, catalogue) : '1 as "row"';
  const written = writeStatement();
  const back = wishes.returning
    ? statement.read({ ...read, where: [] }, { from: 'written', alias: table.name, table })
    : 'select from written';
  return `with written as (${written}) ${outcomeOf(`(${back})`, wishes.single)}`;

  function writeStatement(): string {
    switch (call.method) {
      case 'POST': {
        const { rows, columns: given } = parseRows(call.body, columns);
        if (rows === '[]') return `select * from ${statement.tableSource(table).from} where false`;
        const conflict = wishes.conflict && {
          columns: onConflict ?? table.primaryKey,
          ignore: wishes.conflict === 'ignore',
        };
        return statement.insert(table, rows, given, conflict, returning);
      }
      case 'PATCH': {
        const row = parseObject(call.body);
        const changed = columns ?? Object.keys(row);
        if (changed.length === 0) return `select * from ${statement.tableSource(table).from} where false`;
        return statement.update(table, call.body.toString(), changed, read, returning);
      }
      case 'DELETE':
        return statement.delete(table, read, returning);
      default:
        throw refuse(405, 'PGRST117', `Unsupported HTTP method: ${call.method}`);
    }
  }
}

async function callRoutine(call: Call, catalogue: Catalogue, name: string, db: PGlite): Promise<Answer> {
  const reading = call.method === 'GET' || call.method === 'HEAD';
  if (!reading && call.method !== 'POST') {
    throw refuse(405, 'PGRST101', `Cannot use the ${call.method} method on RPC`);
  }
  const isArgument = (key: string) =>
    reading &&
    (catalogue.routines.get(name) ?? []).some((routine) =>
      routine.arguments.some((taken) => taken.name === key),
    );
  const given = reading
    ? Object.fromEntries([...call.query].filter(([key]) => isArgument(key)))
    : parseObject(call.body);
  const body = reading || call.body.length === 0 ? JSON.stringify(given) : call.body.toString();
  const routine = findRoutine(catalogue, name, Object.keys(given));
  const { read } = parseQuery(call.query, isArgument);
  const wishes = readWishes(call);
  if (wishes.counted) throw refuse(400, 'PGRST122', 'The local backend counts rows of tables only.');
  const statement = new Statement(catalogue);
  const source = statement.call(routine, body, Object.keys(given));
  const sql = outcomeOf(
    `(${statement.read(read, source)})`,
    wishes.single || !routine.returnsSet,
    'null',
    routine,
  );
  return run(db, { ...call, readOnly: reading || !routine.volatile }, sql, statement, (outcome) => {
    const answered = answerRead(outcome, read, { ...wishes, single: wishes.single && routine.returnsSet });
    return routine.returnsNothing
      ? { ...answered, status: outcome.status ? answered.status : 204, body: null }
      : answered;
  });
}

/** What every statement answers: the rows as JSON, how many there are, and what functions said about the answer. */
function outcomeOf(rows: string, single: boolean, total = 'null', routine?: Routine): string {
  const value = routine && !routine.returnsRows ? '"r"."value"' : '"r".*';
  const list = `json_agg(${value})`;
  const body = single ? `coalesce(${list} -> 0, 'null')` : `coalesce(${list}, '[]')`;
  const said = (name: string) => `nullif(current_setting('response.${name}', true), '')`;
  return `select ${body}::text as "body", count(*)::int as "rows", ${total}::int as "total",
    coalesce(${said('merged')}::int, 0) as "merged", ${said('status')} as "status", ${said('headers')} as "headers"
    from ${rows} as "r"`;
}

/** Runs the statement as the caller; whatever `judge` throws undoes what it wrote. */
async function run(
  db: PGlite,
  call: Call & { readOnly: boolean },
  sql: string,
  { parameters }: Statement,
  judge: (outcome: Outcome) => Answer,
): Promise<Answer> {
  const statements = [settingsOf(call), { sql, parameters }];
  if (call.readOnly) return judge(toOutcome(await runAlone(db, statements)));
  return db.transaction(async () => judge(toOutcome(await runStatements(db, statements))));
}

const toOutcome = ([body, rows, total, merged, status, headers]: (string | null)[]): Outcome => ({
  body: body ?? null,
  rows: Number(rows),
  total: total ? Number(total) : null,
  merged: Number(merged),
  status: status ?? null,
  headers: headers ?? null,
});

function answerRead(outcome: Outcome, read: Read, { single }: Wishes): Answer {
  const { body, rows, total } = outcome;
  const offset = read.offset ?? 0;
  if (total !== null && offset > total) {
    throw refuse(
      416,
      'PGRST103',
      'Requested range not satisfiable',
      `An offset of ${offset} was requested, but there are only ${total} rows.`,
    );
  }
  if (single) requireOne(rows);
  return {
    status: Number(outcome.status) || (total !== null && rows < total ? 206 : 200),
    headers: {
      'content-type': 'application/json; charset=utf-8',
      'content-range': rangeOf(rows, offset, total),
      ...headersSaid(outcome),
    },
    body,
  };
}

function answerWrite(
  outcome: Outcome,
  method: string,
  { returning, single, counted, mostAffected }: Wishes,
): Answer {
  const { rows, merged } = outcome;
  if (single) requireOne(rows);
  if (rows > mostAffected) {
    throw refuse(
      400,
      'PGRST124',
      'Query result exceeds max-affected preference constraint',
      `The query affects ${rows} rows`,
    );
  }
  const written =
    method === 'POST' && (rows === 0 || merged < rows) ? 201 : returning || method === 'POST' ? 200 : 204;
  return {
    status: Number(outcome.status) || written,
    headers: {
      ...(returning && { 'content-type': 'application/json; charset=utf-8' }),
      'content-range':
        method === 'PATCH' ? rangeOf(rows, 0, counted ? rows : null) : `*/${counted ? rows : '*'}`,
      ...headersSaid(outcome),
    },
    body: returning ? outcome.body : null,
  };
}

/** Thrown, not answered, so that a write is undone. */
function requireOne(rows: number): void {
  if (rows === 1) return;
  throw refuse(
    406,
    'PGRST116',
    'Cannot coerce the result to a single JSON object',
    `The result contains ${rows} rows`,
  );
}

const rangeOf = (rows: number, offset: number, total: number | null) =>
  `${rows > 0 ? `${offset}-${offset + rows - 1}` : '*'}/${total ?? '*'}`;

/** A function may set `response.headers` to a list of objects with one header each. */
function headersSaid({ headers }: Outcome): Record<string, string> {
  if (!headers) return {};
  try {
    return Object.assign({}, ...(JSON.parse(headers) as Record<string, string>[]));
  } catch {
    throw refuse(
      500,
      'PGRST111',
      'response.headers guc must be a JSON array composed of objects with a single key',
    );
  }
}

function readWishes({ headers }: Call): Wishes {
  const wishes = new Map(
    (headers.prefer ?? '')
      .split(',')
      .map((wish) => wish.trim().split('=', 2) as [string, string | undefined]),
  );
  const accept = headers.accept ?? '*/*';
  const single = accept.includes('application/vnd.pgrst.object+json');
  if (accept.includes('nulls=stripped') || !(single || /\*\/\*|application\/(json|\*)/.test(accept))) {
    throw refuse(406, 'PGRST107', `None of these media types are available: ${accept}`);
  }
  if (wishes.get('missing') === 'default') {
    throw refuse(
      400,
      'PGRST122',
      'The local backend fills missing columns with null only (missing=default).',
    );
  }
  const resolution = wishes.get('resolution');
  return {
    returning: wishes.get('return') === 'representation',
    counted: wishes.has('count'),
    single,
    conflict:
      resolution === 'merge-duplicates' ? 'merge' : resolution === 'ignore-duplicates' ? 'ignore' : null,
    mostAffected:
      wishes.get('handling') === 'strict' && wishes.has('max-affected')
        ? Number(wishes.get('max-affected'))
        : Number.POSITIVE_INFINITY,
  };
}

function parseJson(body: Buffer): unknown {
  try {
    return JSON.parse(body.toString());
  } catch {
    throw refuse(400, 'PGRST102', 'Empty or invalid json');
  }
}

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

function parseObject(body: Buffer): Record<string, unknown> {
  const value = body.length > 0 ? parseJson(body) : {};
  if (isObject(value)) return value;
  throw refuse(400, 'PGRST102', 'A JSON object is wanted here');
}

/** One row or a list of rows; the text goes on as it came, so that no number loses digits. */
function parseRows(body: Buffer, columns: string[] | undefined): { rows: string; columns: string[] } {
  const value = parseJson(body);
  const rows = Array.isArray(value) ? value : [value];
  if (!rows.every(isObject)) throw refuse(400, 'PGRST102', 'Rows must be JSON objects');
  const keys = Object.keys(rows[0] ?? {});
  const alike = (row: object) =>
    Object.keys(row).length === keys.length && keys.every((key) => Object.hasOwn(row, key));
  if (!columns && !rows.every(alike)) throw refuse(400, 'PGRST102', 'All object keys must match');
  if (rows.length === 0) return { rows: '[]', columns: [] };
  return { rows: Array.isArray(value) ? body.toString() : `[${body.toString()}]`, columns: columns ?? keys };
}
