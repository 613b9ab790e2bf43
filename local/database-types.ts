// npm run types: makes the types of tables and functions from the migrations. With --check it only says whether they fit.
import { execFileSync } from 'node:child_process';
import { readFile, writeFile } from 'node:fs/promises';
import path from 'node:path';
import type { PGlite } from '@electric-sql/pglite';
import { openDatabase } from './database';
import { type Routine, readCatalogue, type Table } from './rest/catalogue';

/**
 * Relative to the root of the project. It serves as the target of writing and also as the name
 * under which the formatter sees the text.
 */
const FILE = 'src/database/tables.ts';
const root = path.join(__dirname, '..');

/**
 * Opens the generated text. `Row` leaves out hidden columns, while `All` keeps them for functions
 * that return whole rows. `Insert` demands the required columns and makes the others optional.
 */
const HEAD = `// Made from the migrations by: npm run types

/** Of the columns that nobody reads from the table itself, some functions answer. */
type Table<All, Required extends keyof All, Relationships, Hidden extends keyof All = never> = {
  All: All;
  Row: Omit<All, Hidden>;
  Insert: Pick<All, Required> & Partial<All>;
  Update: Partial<All>;
  Relationships: Relationships;
};

`;

/** What the catalogue of the HTTP interface has no use for. Words that alone are allowed are named in `values`. */
type Column = { notNull: boolean; required: boolean; hidden: boolean; values: string[] | null };

/**
 * A column is required if it is not null, has neither default nor identity, and authenticated may
 * insert it. For `values`, a check such as state in ('open', 'done') is printed by Postgres as
 * CHECK ((state = ANY (ARRAY['open'::text, 'done'::text]))), which yields open and done. The
 * pattern picks up only words of lower-case letters and underscores.
 */
const COLUMNS = `
  select relname as "table", attname as name, attnotnull as "notNull",
    attnotnull and not atthasdef and attidentity = ''
      and has_column_privilege('authenticated', attrelid, attnum, 'insert') as required,
    not has_column_privilege('authenticated', attrelid, attnum, 'select') as hidden,
    (select (select json_agg(value[1]) from regexp_matches(definition, '''([a-z_]+)''::text', 'g') value)
      from pg_constraint, pg_get_constraintdef(oid) definition
      where contype = 'c' and conrelid = attrelid
        and starts_with(definition, format('CHECK ((%I = ANY (ARRAY[', attname))) as values
  from pg_attribute join pg_class on pg_class.oid = attrelid
  where relnamespace = 'public'::regnamespace and relkind in ('r', 'p', 'v', 'm') and attnum > 0 and not attisdropped`;

/** Of the functions that the app may call. */
const ANSWERS = `
  select proname as name, format_type(prorettype, null) as type,
    (select json_object_agg(proargnames[place], format_type(type, null) order by place)
      from unnest(proallargtypes) with ordinality as a (type, place) where proargmodes[place] = 't') as columns
  from pg_proc where pronamespace = 'public'::regnamespace and has_function_privilege('authenticated', oid, 'execute')
  order by proname`;

/**
 * `columns` is filled only for functions that declare a table of results, whose columns have the
 * argument mode 't'; for others it is null.
 */
type Answer = { name: string; type: string; columns: Record<string, string> | null };

async function describeDatabase(db: PGlite): Promise<string> {
  const { tables, routines } = await readCatalogue(db);
  const { rows } = await db.query<Column & { table: string; name: string }>(COLUMNS);
  // Joins the two sources by "table.column", the key under which `describeTable` looks up details.
  const columns = new Map(rows.map((column) => [`${column.table}.${column.name}`, column]));
  const answers = (await db.query<Answer>(ANSWERS)).rows;
  // These names become the union JsonColumn, so whoever uses Tables must supply a shape for each
  // JSON column.
  const json = [...tables.values()].flatMap((table) =>
    Object.keys(table.columns)
      .filter((name) => isJson(table.columns[name]!))
      .map((name) => quote(`${table.name}.${name}`)),
  );
  return `${HEAD}
    /** The database can't tell what these hold. */
    type JsonColumn = ${json.join(' | ')};

    export type Tables<Shapes extends Record<JsonColumn, unknown>> = {
      ${[...tables.values()].map((table) => describeTable(table, columns)).join('')}
    };

    export type Functions<Rows extends Record<string, { All: unknown }>> = {
      ${answers.map((answer) => describeRoutine(routines.get(answer.name)![0]!, answer)).join('')}
    };`;
}

function describeTable(table: Table, details: Map<string, Column>): string {
  // COLUMNS has to return every column that the catalogue lists; one without details would fail
  // when its fields are read.
  const of = (column: string) => details.get(`${table.name}.${column}`)!;
  const names = Object.keys(table.columns);
  const row = names.map((name) => {
    const { notNull, values } = of(name);
    const type = table.columns[name]!;
    // A JSON column takes its supplied shape, then a list of allowed words wins over the general
    // type. A nullable text column that allows open and done becomes 'open' | 'done' | null.
    const narrow = isJson(type) ? `Shapes['${table.name}.${name}']` : values?.map(quote).join(' | ');
    return `${name}: ${narrow ?? typeOf(type)}${notNull ? '' : ' | null'};\n`;
  });
  const required = names.filter((name) => of(name).required).map(quote);
  const hidden = names.filter((name) => of(name).hidden).map(quote);
  // A foreign key is one to one if some unique set has exactly its columns, in any order. A key on
  // a alone doesn't qualify through a unique pair (a, b), because the lengths 1 and 2 differ.
  const relationships = table.foreignKeys.map(
    ({ name, columns, target, targetColumns }) => `{ foreignKeyName: '${name}';
      columns: [${columns.map(quote)}];
      isOneToOne: ${table.unique.some((set) => set.length === columns.length && set.every((column) => columns.includes(column)))};
      referencedRelation: '${target}';
      referencedColumns: [${targetColumns.map(quote)}];
    }`,
  );
  // With no required columns the argument is never, since an empty place would not be valid
  // TypeScript. Without hidden columns the last argument is left out and its default applies.
  return `${table.name}: Table<{\n${row.join('')}}, ${required.join(' | ') || 'never'}, [${relationships}]${hidden.length ? `, ${hidden.join(' | ')}` : ''}>;\n`;
}

function describeRoutine(routine: Routine, answer: Answer): string {
  // Each argument also admits null. Arrays are readonly, so callers can pass constant lists:
  // integer[] becomes readonly number[] | null.
  const args = routine.arguments.map(
    ({ name, type, optional }) =>
      `${name}${optional ? '?' : ''}: ${type.endsWith('[]') ? 'readonly ' : ''}${typeOf(type)} | null;`,
  );
  const columns = Object.entries(answer.columns ?? {}).map(([name, type]) => `${name}: ${typeOf(type)};`);
  // A function that returns rows of a table refers to that table's `All`, hidden columns included.
  // Otherwise declared result columns form an object, and only without them does the plain return
  // type count. A set adds [] further down.
  const one = routine.table
    ? `Rows['${routine.table}']['All']`
    : columns.length
      ? `{ ${columns.join(' ')} }`
      : typeOf(answer.type);
  const set = routine.table
    ? `SetofOptions: { from: '*'; to: '${routine.table}'; isOneToOne: ${!routine.returnsSet}; isSetofReturn: ${routine.returnsSet} };`
    : '';
  return `${routine.name}: {
    Args: ${args.length ? `{ ${args.join(' ')} }` : 'Record<never, never>'};
    Returns: ${one}${routine.returnsSet ? '[]' : ''};
    ${set}
  };\n`;
}

/**
 * Covers both json and jsonb, and by its start also arrays of them.
 */
const isJson = (type: string) => type.startsWith('json');

/**
 * Escapes nothing, so the text must not contain a single quote or a backslash.
 */
const quote = (text: string) => `'${text}'`;

/**
 * The array ending is handled first, as `isJson` would take jsonb[] for a single value. integer[]
 * loses its last two characters, becomes number and gets [] again. Types not named here, such as
 * uuid and timestamps, become string.
 */
function typeOf(type: string): string {
  if (type.endsWith('[]')) return `${typeOf(type.slice(0, -2))}[]`;
  if (type === 'void') return 'undefined';
  if (type === 'boolean') return 'boolean';
  if (isJson(type)) return 'unknown';
  return /^(smallint|integer|bigint|numeric|real|double precision)$/.test(type) ? 'number' : 'string';
}

/**
 * The text goes in by stdin and comes back formatted without touching the file. A failing
 * formatter makes execFileSync throw, so nothing is written then.
 */
const format = (text: string) =>
  execFileSync(path.join(root, 'node_modules/.bin/biome'), ['format', `--stdin-file-path=${FILE}`], {
    cwd: root,
    input: text,
    encoding: 'utf8',
  });

async function main(): Promise<void> {
  const db = await openDatabase();
  const made = format(await describeDatabase(db));
  await db.close();
  const file = path.join(root, FILE);
  // Both modes build the same formatted text, so the check can compare it with the file character
  // by character. A file that can't be read counts as null and so as outdated.
  if (!process.argv.includes('--check')) return writeFile(file, made);
  if (made === (await readFile(file, 'utf8').catch(() => null))) return;
  console.error(`${FILE} no longer fits the migrations. Make it anew with: npm run types`);
  process.exitCode = 1;
}

// Setting the exit code makes the npm script fail while letting pending output finish.
main().catch((error: Error) => {
  console.error(error.message);
  process.exitCode = 1;
});
