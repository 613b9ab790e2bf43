/*
 * Reads what the headers wish for and what JSON the body holds, and refuses what can't be served.
 * The body is parsed to check its shape and learn its keys; `parseRows` gives the rows back as
 * text for the database to read.
 */
import type { Call } from '../http';
import { refuse } from './errors';

/** Wishes of the `Prefer` and `Accept` headers. */
export type Wishes = {
  returning: boolean;
  counted: boolean;
  single: boolean;
  conflict: 'merge' | 'ignore' | null;
  /**
   * Infinity stands for no bound, so a comparison needs no case of its own. A bound counts only
   * together with `handling=strict`.
   */
  mostAffected: number;
};

export function readWishes({ headers }: Call): Wishes {
  // `return=representation, count=exact` gives two entries. A wish without `=` has no value, and
  // of a repeated one the last counts.
  const wishes = new Map(
    (headers.prefer ?? '')
      .split(',')
      .map((wish) => wish.trim().split('=', 2) as [string, string | undefined]),
  );
  const accept = headers.accept ?? '*/*';
  const single = accept.includes('application/vnd.pgrst.object+json');
  // A missing header accepts everything; `text/csv` alone is refused.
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
  // For the count its presence is enough: `count=exact` and `count=planned` come to the same.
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

export function parseObject(body: Buffer): Record<string, unknown> {
  // An empty body counts as `{}` here, while `parseRows` refuses it as invalid JSON.
  const value = body.length > 0 ? parseJson(body) : {};
  if (isObject(value)) return value;
  throw refuse(400, 'PGRST102', 'A JSON object is wanted here');
}

/** One row or a list of rows; the text goes on as it came, so that no number loses digits. */
export function parseRows(body: Buffer, columns: string[] | undefined): { rows: string; columns: string[] } {
  const value = parseJson(body);
  const rows = Array.isArray(value) ? value : [value];
  if (!rows.every(isObject)) throw refuse(400, 'PGRST102', 'Rows must be JSON objects');
  const keys = Object.keys(rows[0] ?? {});
  // The same number of keys and none missing means the same set, whatever the order.
  const alike = (row: object) =>
    Object.keys(row).length === keys.length && keys.every((key) => Object.hasOwn(row, key));
  // With `columns` given, that list decides what is written and rows may differ; a key missing
  // from one of them is read as null.
  if (!columns && !rows.every(alike)) throw refuse(400, 'PGRST102', 'All object keys must match');
  // Returns this exact text even if the body was `[ ]`, because the writer compares with it to
  // spot an empty list.
  if (rows.length === 0) return { rows: '[]', columns: [] };
  // A lone object is wrapped as text, `{"a":1}` to `[{"a":1}]`, since the SQL side reads an array.
  return { rows: Array.isArray(value) ? body.toString() : `[${body.toString()}]`, columns: columns ?? keys };
}
