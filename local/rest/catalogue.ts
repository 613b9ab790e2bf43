/*
 * Reads the tables and functions of the schema public from PostgreSQL's system catalogues and
 * answers lookups on what it found: a table by name, the relation that an embed means, the
 * overload that fits the given arguments. The two queries name and nest their columns so that each
 * row already has the shape of the types declared here. The lookups work on that snapshot without
 * asking the database again, and each returns a single match or throws a refusal. Relations are
 * not stored but derived from the foreign keys at each lookup.
 */
import type { PGlite } from '@electric-sql/pglite';
import { refuse } from './errors';

export type Table = {
  name: string;
  /** Types by column. */
  columns: Record<string, string>;
  /**
   * Empty where there is none, as with a view.
   */
  primaryKey: string[];
  /** Sets of columns that name one row at most, the primary key among them. */
  unique: string[][];
  foreignKeys: ForeignKey[];
};

/**
 * The two lists run in parallel: the column at one place refers to the target column at the same
 * place.
 */
type ForeignKey = { name: string; columns: string[]; target: string; targetColumns: string[] };

export type Routine = {
  name: string;
  arguments: { name: string; type: string; optional: boolean }[];
  /** The table whose rows it returns, if it does. */
  table: string | null;
  returnsRows: boolean;
  returnsSet: boolean;
  returnsNothing: boolean;
  volatile: boolean;
};

export type Catalogue = { tables: Map<string, Table>; routines: Map<string, Routine[]> };

/** How the rows of one table find those of another: pairs of columns, over a table between them if need be. */
export type Relation = {
  name: string;
  target: Table;
  /** At most one row is found. */
  toOne: boolean;
  /**
   * With a table between, the second of each pair is a column of that table, and the pairs under
   * between lead on from there to the target.
   */
  columns: [own: string, others: string][];
  between?: { table: string; columns: [own: string, others: string][] };
};

export async function readCatalogue(db: PGlite): Promise<Catalogue> {
  const [tables, routines] = [await db.query<Table>(TABLES), await db.query<Routine>(ROUTINES)];
  const byName = new Map<string, Routine[]>();
  for (const routine of routines.rows) {
    // Overloads share a name, so each name holds a list.
    byName.set(routine.name, [...(byName.get(routine.name) ?? []), routine]);
  }
  return { tables: new Map(tables.rows.map((table) => [table.name, table])), routines: byName };
}

export function findTable({ tables }: Catalogue, name: string): Table {
  const table = tables.get(name);
  if (table) return table;
  throw refuse(404, 'PGRST205', `Could not find the table 'public.${name}' in the schema cache`);
}

/** The one relation between a table and what an embed names, or the refusal that tells why there is none. */
export function findRelation(
  catalogue: Catalogue,
  table: Table,
  { relation, hint }: { relation: string; hint?: string },
): Relation {
  const all = relationsOf(catalogue, table);
  // An embed may name the foreign key or its column in place of the table.
  const named = all.filter(({ target }) => target.name === relation);
  // Table names go first; keys and columns are tried only if no related table has the name. A key
  // that points at its own table yields a relation in both directions under one name, and asking
  // for toOne picks the one from the row to what it refers to.
  const meant =
    named.length > 0
      ? named
      : all.filter((found) => found.toOne && answersTo(found, relation) && !found.between);
  // If trips has the keys from_id and to_id, both to houses, embedding houses finds two relations,
  // and the hint from_id leaves one.
  const found = hint ? meant.filter((candidate) => answersTo(candidate, hint)) : meant;
  if (found.length === 1) return found[0]!;
  if (found.length === 0) {
    const searched = `'${table.name}' and '${relation}'`;
    const by = hint ? ` using the hint '${hint}'` : '';
    throw refuse(
      400,
      'PGRST200',
      `Could not find a relationship between ${searched} in the schema cache`,
      `Searched for a foreign key relationship between ${searched}${by} in the schema 'public', but no matches were found.`,
    );
  }
  throw refuse(
    300,
    'PGRST201',
    `Could not embed because more than one relationship was found for '${table.name}' and '${relation}'`,
    found.map((candidate) => ({
      cardinality: candidate.between ? 'many-to-many' : candidate.toOne ? 'many-to-one' : 'one-to-many',
      embedding: `${table.name} with ${candidate.target.name}`,
      relationship: candidate.name,
    })),
    `Try changing '${relation}' to one of the following: ${found
      .map(({ name }) => `'${relation}!${name}'`)
      .join(', ')}. Find the desired relationship in the 'details' key.`,
  );
}

/**
 * A column counts from either side of the pair, but only for keys of a single column, since one
 * name would not settle a longer key.
 */
const answersTo = ({ name, columns, between }: Relation, hint: string) =>
  name === hint ||
  between?.table === hint ||
  (!between && columns.length === 1 && columns[0]!.includes(hint));

/**
 * Follows the table's own foreign keys first, then those of other tables that point at it, and
 * through these to the far side of a joining table. A key from the table to itself turns up in
 * both passes.
 */
function relationsOf({ tables }: Catalogue, table: Table): Relation[] {
  const relations: Relation[] = [];
  for (const key of table.foreignKeys) {
    const target = tables.get(key.target);
    if (target) relations.push({ name: key.name, target, toOne: true, columns: pairs(key) });
  }
  for (const other of tables.values()) {
    for (const key of other.foreignKeys.filter(({ target }) => target === table.name)) {
      // Many rows may point at the same one unless the key's columns are unique themselves: if
      // profiles.user_id is unique, a user has one profile at most.
      const toOne = other.unique.some((columns) => sameNames(columns, key.columns));
      relations.push({ name: key.name, target: other, toOne, columns: pairs(key).map(flip) });
      // A table whose primary key holds two foreign keys joins the tables that these point at.
      for (const onward of other.foreignKeys) {
        // Say members has the primary key (house_id, person_id), each a foreign key. From houses,
        // this reaches people by the pairs id to house_id and then person_id to id. If person_id
        // stood outside the primary key, only members itself would be related.
        const target = tables.get(onward.target);
        const joined = [...key.columns, ...onward.columns].every((column) =>
          other.primaryKey.includes(column),
        );
        if (onward === key || !target || !joined) continue;
        relations.push({
          name: other.name,
          target,
          toOne: false,
          columns: pairs(key).map(flip),
          between: { table: other.name, columns: pairs(onward) },
        });
      }
    }
  }
  return relations;
}

const pairs = ({ columns, targetColumns }: ForeignKey) =>
  columns.map((column, index): [string, string] => [column, targetColumns[index]!]);

/**
 * Order does not matter; the equal length keeps a part of a longer key from matching.
 */
const sameNames = (some: string[], others: string[]) =>
  some.length === others.length && some.every((name) => others.includes(name));

const flip = ([own, others]: [string, string]): [string, string] => [others, own];

/** The overload that takes exactly these arguments, or all of them and defaults for the rest. */
export function findRoutine({ routines }: Catalogue, name: string, given: string[]): Routine {
  // Every given name must be known, and every argument without a default must be given.
  const fitting = (routines.get(name) ?? []).filter(
    ({ arguments: wanted }) =>
      given.every((key) => wanted.some((argument) => argument.name === key)) &&
      wanted.every((argument) => argument.optional || given.includes(argument.name)),
  );
  // Given only a, both f(a) and f(a, b with a default) fit; the exact one wins, so the call is not
  // ambiguous.
  const exact = fitting.filter(({ arguments: wanted }) => wanted.length === given.length);
  const found = exact.length > 0 ? exact : fitting;
  if (found.length === 1) return found[0]!;
  if (found.length === 0) {
    const list = given.length > 0 ? `(${given.join(', ')})` : ' without parameters';
    const searched = given.length > 0 ? `with parameters ${given.join(', ')}` : 'without parameters';
    throw refuse(
      404,
      'PGRST202',
      `Could not find the function public.${name}${list} in the schema cache`,
      `Searched for the function public.${name} ${searched}, but no matches were found in the schema cache.`,
    );
  }
  const signatures = found.map(
    (routine) =>
      `public.${name}(${routine.arguments.map((argument) => `${argument.name} => ${argument.type}`).join(', ')})`,
  );
  throw refuse(
    300,
    'PGRST203',
    `Could not choose the best candidate function between: ${signatures.join(', ')}`,
    null,
    'Try renaming the parameters or the function itself in the database so function overloading can be resolved',
  );
}

/**
 * The places from ordinality keep the columns of a key in their declared order, on which the
 * pairing of columns with target columns rests. Foreign keys into other schemas are left out,
 * since their targets would not be among these tables. Plain and partitioned tables, views and
 * materialized views are all listed.
 */
const TABLES = `
  with keys as (
    select conrelid, contype, conname, confrelid,
      (select json_agg(attname order by place) from unnest(conkey) with ordinality as k (number, place)
        join pg_attribute on attrelid = conrelid and attnum = number) as columns,
      (select json_agg(attname order by place) from unnest(confkey) with ordinality as k (number, place)
        join pg_attribute on attrelid = confrelid and attnum = number) as target_columns
    from pg_constraint where connamespace = 'public'::regnamespace and contype in ('p', 'u', 'f')
  )
  select relname as name,
    (select json_object_agg(attname, format_type(atttypid, null) order by attnum) from pg_attribute
      where attrelid = pg_class.oid and attnum > 0 and not attisdropped) as columns,
    coalesce((select columns from keys where conrelid = pg_class.oid and contype = 'p'), '[]') as "primaryKey",
    (select coalesce(json_agg(columns), '[]') from keys where conrelid = pg_class.oid and contype <> 'f') as "unique",
    (select coalesce(json_agg(json_build_object('name', conname, 'columns', columns,
        'target', (select relname from pg_class where oid = confrelid), 'targetColumns', target_columns)), '[]')
      from keys where conrelid = pg_class.oid and contype = 'f'
        and confrelid in (select oid from pg_class where relnamespace = 'public'::regnamespace)) as "foreignKeys"
  from pg_class where relnamespace = 'public'::regnamespace and relkind in ('r', 'p', 'v', 'm')
  order by relname`;

/**
 * Defaults belong to the last arguments: with 3 arguments and 1 default, only place 3 is greater
 * than 3 - 1 and so optional. An unnamed argument gets an empty name. A function returns rows if
 * its type is composite or it has output columns; a composite type that belongs to no table leaves
 * the table null. Trigger functions are left out, as they cannot be called directly.
 */
const ROUTINES = `
  select proname as name,
    (select coalesce(json_agg(json_build_object('name', coalesce(proargnames[place], ''),
        'type', format_type(type, null), 'optional', place > pronargs - pronargdefaults) order by place), '[]')
      from unnest(proargtypes::oid[]) with ordinality as a (type, place)) as arguments,
    (select relname from pg_class where oid = returned.typrelid and relkind <> 'c') as "table",
    returned.typtype = 'c' or coalesce(proargmodes::text[] && '{t,b,o}', false) as "returnsRows",
    proretset as "returnsSet",
    prorettype = 'void'::regtype as "returnsNothing",
    provolatile = 'v' as volatile
  from pg_proc join pg_type returned on returned.oid = prorettype
  where pronamespace = 'public'::regnamespace and prokind = 'f'
    and prorettype not in ('trigger'::regtype, 'event_trigger'::regtype)`;
