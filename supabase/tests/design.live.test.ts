// What holds for the whole database, whichever table or function comes next.
import { type ChildProcess, spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { newPerson } from '../../local/testing';
import type { Home } from '../../scripts/bench/house-of-ten-thousand';

type Row = Record<string, unknown>;

let database: ChildProcess;
let home: Home;

beforeAll(async () => {
  const script = path.join(__dirname, 'database-process.ts');
  const stdio = ['ignore', 'inherit', 'inherit', 'ipc'] as const;
  database = spawn(process.execPath, ['--import', 'tsx', script], { stdio: [...stdio] });
  [home] = await once(database, 'message');
}, 60_000);
afterAll(() => database.disconnect());

async function query<T = Row>(sql: string): Promise<T[]> {
  database.send(sql);
  const [{ rows, error }] = await once(database, 'message');
  if (error) throw new Error(`${error}\n${sql}`);
  return rows;
}

/** The columns of a type that no check of their table limits in the given way. */
const unlimited = (type: string, limit: string) => `
  select attrelid::regclass || '.' || attname as found from pg_attribute
  where attrelid in (select oid from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r'
      and relname not in ('service_notices', 'offers', 'roadmap_items')) -- written by the maker alone
    and attnum > 0 and not attisdropped and attgenerated = '' and attidentity = '' and atttypid = ${type}
    and not exists (
      select from pg_constraint where contype = 'c' and conrelid = attrelid and conkey @> array[attnum]
        and pg_get_constraintdef(oid) ~ '${limit}'
    )`;

const OURS = `('public'::regnamespace, 'private'::regnamespace)`;

test.each([
  [
    'table without row rights',
    `select oid::regclass as found from pg_class
     where relnamespace = 'public'::regnamespace and relkind in ('r', 'p') and not relrowsecurity`,
  ],
  [
    'table that signed-out people reach',
    `select oid::regclass as found from pg_class where relnamespace in ${OURS} and relkind in ('r', 'p', 'v')
       and has_table_privilege('anon', oid, 'select, insert, update, delete')`,
  ],
  [
    'function that signed-out people may call',
    `select oid::regprocedure as found from pg_proc where pronamespace in ${OURS}
       and has_function_privilege('anon', oid, 'execute')
       and proname not in ('preview_house_invite', 'preview_trip_card_anon', 'release_push_token')`,
  ],
  [
    'function of the app that runs with its owner’s rights',
    `select oid::regprocedure as found from pg_proc where pronamespace = 'public'::regnamespace
       and prosecdef and has_function_privilege('authenticated', oid, 'execute')`,
  ],
  [
    'function whose names others could redirect',
    `select oid::regprocedure as found from pg_proc where pronamespace in ${OURS}
       and not coalesce(proconfig @> array['search_path=""'], false)`,
  ],
  [
    'policy that asks who is signed in once per row',
    `select tablename || ': ' || policyname as found from pg_policies
     where replace(concat(qual, with_check), 'SELECT auth.uid()', '') like '%auth.uid()%'`,
  ],
  [
    'pair of policies for the same deed',
    `select schemaname || '.' || tablename || ': ' || cmd as found from pg_policies
     group by schemaname, tablename, cmd having count(*) > 1`,
  ],
  [
    // A partial one will do where it has every row that refers, or where nothing goes with the parent.
    'reference without an index',
    `select conrelid::regclass || ': ' || conname as found from pg_constraint c
     where contype = 'f' and connamespace in ${OURS} and not exists (
       select from pg_index i where indrelid = conrelid and (indkey::int2[])[0:cardinality(conkey) - 1] @> conkey
         and (indpred is null or confdeltype = 'a' or pg_get_expr(indpred, indrelid) ~ '^.\\w+ IS NOT NULL.$')
     )`,
  ],
  [
    'index twice',
    `select min(indexrelid::regclass::text) as found from pg_index
     where indrelid in (select oid from pg_class where relnamespace in ${OURS})
     group by indrelid, indkey::text, indclass::text, indoption::text, pg_get_expr(indpred, indrelid),
       pg_get_expr(indexprs, indrelid) having count(*) > 1`,
  ],
  [
    // The app embeds tables by their names alone. These three it never embeds.
    'pair of tables with two relations',
    `with reference as (
       select conrelid, confrelid, conname, conkey from pg_constraint
       where contype = 'f' and connamespace = 'public'::regnamespace
     ), relation as (
       select conrelid as one, confrelid as other from reference
       union all
       select a.confrelid, b.confrelid from reference a join reference b using (conrelid)
         join pg_constraint key on key.conrelid = a.conrelid and key.contype = 'p' and key.conkey @> (a.conkey || b.conkey)
       where a.conname < b.conname
     )
     select concat_ws(' and ', least(one, other)::regclass, greatest(one, other)::regclass) as found from relation
     where one::regclass::text not in ('friendships', 'ledger_reminders', 'personal_invites')
     group by least(one, other), greatest(one, other) having count(*) > 1`,
  ],
  // Whatever an ordinary account can write has a size and a shape, or one odd value closes a screen for a whole group.
  [
    'text without a length',
    unlimited("'text'::regtype", "(char|octet)_length\\(|= (ANY \\(|'')|~\\*? .*\\$.::text"),
  ],
  ['number without a most', unlimited("any ('{int2,int4,int8,numeric,float4,float8}'::regtype[])", '<=')],
  [
    'list without a most',
    unlimited('any (select oid from pg_type where typelem <> 0 and typlen = -1)', 'cardinality\\('),
  ],
  ['JSON without a shape', unlimited("any ('{json,jsonb}'::regtype[])", 'jsonb?_typeof\\(')],
  ['day without a range', unlimited("'date'::regtype", '>= .*<= ')],
  [
    'moment that people write without a range',
    `${unlimited("'timestamptz'::regtype", '>= .*<= ')} and has_column_privilege('authenticated', attrelid, attnum, 'insert, update')`,
  ],
])('there is no %s', async (_, sql) => {
  expect((await query(sql)).map(({ found }) => found)).toEqual([]);
});

test('reads that every screen waits for find their rows by an index', async () => {
  const group = `house_id = '${home.house}'`;
  const newest = 'order by expense_date desc, created_at desc';
  const reads = {
    expenses_open: `expenses where ${group} and settlement_id is null ${newest}, id desc limit 50`,
    expenses_all: `expenses where ${group} ${newest} limit 8`,
    expenses_settlement_id_idx: `expenses where settlement_id = '${home.lastSettlement}'`,
    expense_splits_expense_id_user_id_key: `expense_splits where expense_id in (select id from public.expenses
      where ${group} and settlement_id is null)`,
    expense_comments_house_id_created_at_idx: `expense_comments where ${group} order by created_at desc limit 200`,
    settlements_house_id_end_date_idx: `settlements where ${group} order by end_date desc limit 1`,
    checklist_items_group_id_sort_key_idx: `checklist_items where group_id = '${home.house}' order by sort_key`,
    notifications_user_id_created_at_idx: 'notifications order by created_at desc limit 100',
    notifications_unread: 'notifications where read_at is null',
    house_members_active: `house_members where user_id = '${home.viewer}' and left_at is null`,
  };
  const used: Record<string, boolean> = {};
  for (const [index, read] of Object.entries(reads)) {
    const plan = await query(`
      begin;
      set local role authenticated;
      set local request.jwt.claims = '{"sub": "${home.viewer}"}';
      explain select * from public.${read}`);
    await query('rollback');
    const text = plan.map((row) => row['QUERY PLAN']).join('\n');
    used[index] = text.includes(` ${index} `) && !text.includes('Seq Scan');
    if (!used[index]) console.log(index, text);
  }
  expect(Object.values(used)).not.toContain(false);
});

test('whoever causes many notifications holds up nobody else’s', async () => {
  const [ada, ben] = [randomUUID(), randomUUID()];
  const taken = await query(`
    begin;
    insert into private.events (event, subject, actor, due_at)
    select 'comment.posted', gen_random_uuid(), case when n > 100 then '${ben}' else '${ada}' end::uuid,
      now() - interval '1 hour' + n * interval '1 second'
    from generate_series(1, 101) n;
    select actor from unnest(public.svc_take_events(null, null, null, true)) taken join private.events on id = taken`);
  await query('rollback');
  expect(taken.filter(({ actor }) => actor === ada).length).toBeGreaterThan(1);
  expect(taken.filter(({ actor }) => actor === ben)).toHaveLength(1);
});

// What the app asks for stands in its source: lists of columns and calls of functions, unless put together at run time.

const source = path.join(__dirname, '../../src');
const files = readdirSync(source, { recursive: true, encoding: 'utf8' })
  .filter((name) => /\.tsx?$/.test(name) && !/\.test\./.test(name))
  .map((name) => ({ name, text: readFileSync(path.join(source, name), 'utf8') }));

test('the backend has every column and relation that the app reads', async () => {
  const texts = new Map(
    files.flatMap(({ text }) =>
      [...text.matchAll(/const (\w+) =\s*(['`])([^'`]*)\2/g)].map((found) => [found[1]!, found[3]!] as const),
    ),
  );
  const whole = (text: string) => text.replace(/\$\{(\w+)\}/g, (all, name) => texts.get(name) ?? all);
  const reads = files.flatMap(({ name, text }) =>
    [...text.matchAll(/\.from\('(\w+)'\)(?:(?!\.from\(|;)[\s\S])*?\.select\(\s*(?:(['`])([^'`]*)\2|(\w+))/g)]
      .map((found) => ({ name, table: found[1]!, columns: whole(found[3] ?? texts.get(found[4]!) ?? '') }))
      .filter(({ columns }) => columns && !columns.includes('${')),
  );
  expect(reads.map(({ table }) => table)).toContain('house_members');
  const { client } = await newPerson();
  const refused: string[] = [];
  for (const { name, table, columns } of reads) {
    const { error } = await client.from(table).select(columns).limit(1);
    if (error) refused.push(`${name}: ${table} (${columns}): ${error.message}`);
  }
  expect(refused).toEqual([]);
});

test('the backend has every function that the app calls, with its arguments', async () => {
  const functions = await query<{ name: string; takes: string[]; needs: string[] }>(`
    select proname as name, coalesce(proargnames[1:pronargs], '{}') as takes,
      coalesce(proargnames[1:pronargs - pronargdefaults], '{}') as needs
    from pg_proc where pronamespace = 'public'::regnamespace and has_function_privilege('authenticated', oid, 'execute')`);
  const calls = files.flatMap(({ name, text }) =>
    [...text.matchAll(/\b(?:ask|rpc)(?:<[^(]*>)?\(\s*'(\w+)'(?:,\s*\{((?:[^{}]|\{[^{}]*\})*)\})?/g)].map(
      (found) => ({
        name,
        called: found[1]!,
        // Arguments that come from elsewhere are not seen here.
        given: found[2]?.includes('...')
          ? []
          : [...(found[2] ?? '').matchAll(/\b(p_\w+)\b/g)].map((argument) => argument[1]!),
      }),
    ),
  );
  expect(calls.map(({ called }) => called)).toContain('create_expense');
  const refused = calls.filter(({ called, given }) => {
    const target = functions.find(({ name }) => name === called);
    if (!target) return true;
    const known = given.every((argument) => target.takes.includes(argument));
    return !known || (given.length > 0 && !target.needs.every((argument) => given.includes(argument)));
  });
  expect(refused).toEqual([]);
});
