import type { PGlite } from '@electric-sql/pglite';
import type { Backend } from '../backend';
import type { Caller } from '../http';
import { type Catalogue, readCatalogue, type Table } from '../rest/catalogue';
import { refuse } from '../rest/errors';
import { type Condition, parseQuery } from '../rest/query';
import { Statement } from '../rest/sql';
import { runAlone, settingsOf } from '../transactions';

/** A row that came, changed or went, named by its primary key, with what else is known of one that went. */
export type Change = { type: 'INSERT' | 'UPDATE' | 'DELETE'; table: string; key: Record<string, unknown> };

/** Tables whose changes are told, with their columns as the client kit wants to know them. */
export type Published = Map<string, { name: string; type: string }[]>;

const TRIGGER = 'tell_change';

/**
 * The embedded database has no change feed, so a trigger on each table of the publication tells which row
 * changed. The row itself is read for each listener, with their rights.
 */
export async function publishChanges(db: PGlite, tell: (change: Change) => void): Promise<Published> {
  await db.exec(`
    create schema if not exists realtime;
    create or replace function realtime.${TRIGGER}() returns trigger
    language plpgsql security definer set search_path = '' as $$
    declare changed jsonb := to_jsonb(case when tg_op = 'DELETE' then old else new end);
    begin
      perform pg_notify('${TRIGGER}', json_build_object('type', tg_op, 'table', tg_table_name,
        'key', (select json_object_agg(name, changed -> name) from unnest(tg_argv) as name))::text);
      return null;
    end $$`);
  const { rows } = await db.query<{
    table: string;
    trigger: string;
    columns: { name: string; type: string }[];
  }>(`
    select relname as "table",
      format('create or replace trigger zz_${TRIGGER} after insert or update or delete on public.%I for each row
        execute function realtime.${TRIGGER}(%s)', relname, (select string_agg(quote_literal(attname), ', ')
          from pg_index join pg_attribute on attrelid = indrelid and attnum = any (indkey)
          where indrelid = pg_class.oid and (indisprimary or indisreplident and attname <> 'id'))) as trigger,
      (select json_agg(json_build_object('name', attname, 'type', typname) order by attnum)
        from pg_attribute join pg_type on pg_type.oid = atttypid
        where attrelid = pg_class.oid and attnum > 0 and not attisdropped) as columns
    from pg_publication_rel join pg_class on pg_class.oid = prrelid
    where prpubid = (select oid from pg_publication where pubname = 'supabase_realtime')
      and relnamespace = 'public'::regnamespace`);
  for (const { trigger } of rows) await db.exec(trigger);
  await db.listen(TRIGGER, (payload) => tell(JSON.parse(payload) as Change));
  return new Map(rows.map(({ table, columns }) => [table, columns]));
}

/** A listener's filter, such as `house_id=eq.7`. */
export function parseFilter(filter: string | undefined, columns: { name: string }[] = []): Condition[] {
  if (!filter) return [];
  const at = filter.indexOf('=');
  const name = filter.slice(0, at);
  if (!columns.some((column) => column.name === name))
    throw refuse(400, '42703', `There is no column ${name}`);
  return parseQuery(new URLSearchParams([[name, filter.slice(at + 1)]])).read.where;
}

/** Reads changed rows as listeners may see them. */
export function createReader({ db }: Pick<Backend, 'db'>) {
  let catalogue: Promise<Catalogue> | undefined;

  /**
   * What the listener gets of the row, as JSON, or null: the row has gone, is hidden from them or not what they
   * asked for. Of a deleted row only the key is known, and everybody may know it, as on the hosted service.
   */
  return async (change: Change, filter: Condition[], caller: Caller): Promise<string | null> => {
    catalogue ??= readCatalogue(db);
    const all = await catalogue;
    const table = all.tables.get(change.table) as Table;
    const statement = new Statement(all);
    const deleted = change.type === 'DELETE';
    const source = deleted
      ? statement.rowSource(table, JSON.stringify(change.key))
      : statement.tableSource(table);
    const isIt = Object.entries(change.key).map(
      ([name, value]): Condition => ({
        kind: 'filter',
        field: { name, path: [] },
        negated: false,
        operator: 'eq',
        value: String(value),
      }),
    );
    const read = { select: [{ kind: 'all' as const }], where: [...isIt, ...filter], order: [] };
    const sql = `select row_to_json("r".*)::text from (${statement.read(read, source)}) as "r"`;
    const [row] = await runAlone(db, [
      settingsOf({ caller, readOnly: true }),
      { sql, parameters: statement.parameters },
    ]);
    return row === undefined ? null : deleted ? JSON.stringify(change.key, table.primaryKey) : row;
  };
}
