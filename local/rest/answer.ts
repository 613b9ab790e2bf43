import type { Answer } from '../http';
import type { Routine } from './catalogue';
import { refuse } from './errors';
import type { Read } from './query';
import type { Wishes } from './request';

/** The one row that every statement brings back. */
export type Outcome = {
  /** The rows as JSON. */
  body: string | null;
  rows: number;
  /** How many there are without paging, if somebody asked. */
  total: number | null;
  /** How many of the rows stood there before an upsert. */
  merged: number;
  /** What functions set in `response.status` and `response.headers`. */
  status: string | null;
  headers: string | null;
};

/** Makes that row of a query's rows; functions may have had their say about the answer as well. */
export function outcomeOf(rows: string, single: boolean, total = 'null', routine?: Routine): string {
  const value = routine && !routine.returnsRows ? '"r"."value"' : '"r".*';
  const list = `json_agg(${value})`;
  const body = single ? `coalesce(${list} -> 0, 'null')` : `coalesce(${list}, '[]')`;
  const said = (name: string) => `nullif(current_setting('response.${name}', true), '')`;
  return `select ${body}::text as "body", count(*)::int as "rows", ${total}::int as "total",
    coalesce(${said('merged')}::int, 0) as "merged", ${said('status')} as "status", ${said('headers')} as "headers"
    from ${rows} as "r"`;
}

export const toOutcome = ([body, rows, total, merged, status, headers]: (string | null)[]): Outcome => ({
  body: body ?? null,
  rows: Number(rows),
  total: total ? Number(total) : null,
  merged: Number(merged),
  status: status ?? null,
  headers: headers ?? null,
});

export function answerRead(outcome: Outcome, read: Read, { single }: Wishes): Answer {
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

export function answerWrite(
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
