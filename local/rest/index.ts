/*
 * Answers requests on tables and functions: path, query string, headers and body become one SQL
 * statement, which runs with the caller's settings and whose outcome becomes the answer. The
 * catalogue is shared by all requests until a notification drops it. Each request gets a
 * `Statement` of its own, which collects parameters while the SQL text is put together, so the
 * text must be complete before text and parameters go to `run`. Faults of the database are turned
 * into answers at the outermost level, and other errors go on to whoever called the service.
 */
import type { PGlite } from '@electric-sql/pglite';
import type { Backend } from '../backend';
import type { Answer, Call, Service } from '../http';
import { runAlone, runStatements, settingsOf } from '../transactions';
import { answerRead, answerWrite, type Outcome, outcomeOf, toOutcome } from './answer';
import { type Catalogue, findRoutine, findTable, readCatalogue, type Table } from './catalogue';
import { answerFault, isDatabaseFault, refuse } from './errors';
import { parseQuery, type Query, type Read } from './query';
import { parseObject, parseRows, readWishes, type Wishes } from './request';
import { columnsRead, Statement } from './sql';

/** The tables and functions of the schema `public`, each request with the rights of whoever asks. */
export function createRest({ db }: Backend): Service {
  // Holds the promise, not its result, so that requests arriving during the first read share it.
  // Undefined means that the next request reads anew.
  let catalogue: Promise<Catalogue> | undefined;
  // As on the hosted service: notify pgrst, 'reload schema'
  const listening = db.listen('pgrst', () => {
    // Drops the catalogue whatever the message says. A request that already holds the old one
    // finishes with it.
    catalogue = undefined;
  });

  return async (call) => {
    // The listener must be in place before the catalogue is read, or a change announced between
    // the two would go unnoticed.
    await listening;
    catalogue ??= readCatalogue(db);
    try {
      // Without this `await` a rejection would leave the function past the `catch` below.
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
  // Splitting comes before decoding, so an encoded slash stays inside its name: `a%2Fb` is the one
  // name `a/b`. The path comes without a leading slash, which would make the first name empty.
  const [name = '', ...more] = call.path.split('/').map(decodeURIComponent);
  // `rpc` with nothing behind it falls through and is looked up as a table.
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

/**
 * The count is built before the rows, so its parameters come first. For `id=eq.5` with a count,
 * the count uses `$1` and the rows `$2`, both holding `5`.
 */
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
  // Returned columns need the right to read them; the constant asks for no such right when the
  // caller doesn't want the rows back.
  const returning = wishes.returning ? columnsRead(read, table, catalogue) : '1 as "row"';
  const written = writeStatement();
  // The conditions have already picked the rows to write and must not be applied again: after
  // `PATCH ?done=eq.false` with `{"done":true}` they would find none of the changed rows. The
  // alias is the table's name, so columns are addressed as in a plain read.
  const back = wishes.returning
    ? statement.read({ ...read, where: [] }, { from: 'written', alias: table.name, table })
    : 'select from written';
  return `with written as (${written}) ${outcomeOf(`(${back})`, wishes.single)}`;

  function writeStatement(): string {
    switch (call.method) {
      case 'POST': {
        const { rows, columns: given } = parseRows(call.body, columns);
        // An empty list has no columns, and `insert` would make a row of defaults from that. This
        // query writes nothing but still has the table's columns, so reading back works.
        if (rows === '[]') return `select * from ${statement.tableSource(table).from} where false`;
        const conflict = wishes.conflict && {
          columns: onConflict ?? table.primaryKey,
          ignore: wishes.conflict === 'ignore',
        };
        return statement.insert(table, rows, given, conflict, returning);
      }
      case 'PATCH': {
        const row = parseObject(call.body);
        // The `columns` parameter decides over the keys of the body when it is there.
        const changed = columns ?? Object.keys(row);
        // `set` can't be empty in SQL, so an empty change selects nothing instead. This comes
        // before `update` asks for a condition.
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

/**
 * On GET and HEAD the arguments come from the query string, on POST from the body; what is left of
 * the query string shapes the result as it would a table.
 */
async function callRoutine(call: Call, catalogue: Catalogue, name: string, db: PGlite): Promise<Answer> {
  const reading = call.method === 'GET' || call.method === 'HEAD';
  if (!reading && call.method !== 'POST') {
    throw refuse(405, 'PGRST101', `Cannot use the ${call.method} method on RPC`);
  }
  // A key counts as an argument if any routine of this name takes it, as the one to call is chosen
  // later, from the keys found here. On POST the answer is no, so each key but the special ones
  // filters the result.
  const isArgument = (key: string) =>
    reading &&
    (catalogue.routines.get(name) ?? []).some((routine) =>
      routine.arguments.some((taken) => taken.name === key),
    );
  const given = reading
    ? Object.fromEntries([...call.query].filter(([key]) => isArgument(key)))
    : parseObject(call.body);
  // A body that was sent goes on as text, so long numbers keep their digits. An empty one becomes
  // `{}`, since empty text isn't JSON.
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
  // A POST to a routine that isn't volatile is run as a read too.
  return run(db, { ...call, readOnly: reading || !routine.volatile }, sql, statement, (outcome) => {
    const answered = answerRead(outcome, read, { ...wishes, single: wishes.single && routine.returnsSet });
    // A status already set by the outcome wins over the 204 for no content; the body is dropped
    // either way.
    return routine.returnsNothing
      ? { ...answered, status: outcome.status ? answered.status : 204, body: null }
      : answered;
  });
}

/** Runs the statement as the caller; whatever `judge` throws undoes what it wrote. */
async function run(
  db: PGlite,
  call: Call & { readOnly: boolean },
  sql: string,
  { parameters }: Statement,
  judge: (outcome: Outcome) => Answer,
): Promise<Answer> {
  // The settings go first, because the statement behind them has to run under them.
  const statements = [settingsOf(call), { sql, parameters }];
  if (call.readOnly) return judge(toOutcome(await runAlone(db, statements)));
  // `judge` has to run inside the callback: an error thrown there rolls the transaction back,
  // while after the commit it would come too late.
  return db.transaction(async () => judge(toOutcome(await runStatements(db, statements))));
}
