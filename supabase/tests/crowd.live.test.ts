// The app is as quick among a million people as in an empty database: what somebody does and reads costs no more for the
// strangers around them. Counted in pages that the database reads, which hold still on a busy machine.
import { query, startDatabase, stopDatabase } from './database';

beforeAll(async () => {
  const { url, key, secret } = await startDatabase();
  Object.assign(process.env, {
    HOVI_BACKEND_URL: url,
    HOVI_BACKEND_KEY: key,
    HOVI_BACKEND_SECRET: secret,
    EXPO_PUBLIC_BACKEND_URL: url,
    EXPO_PUBLIC_BACKEND_KEY: key,
  });
  // A small table is quicker read whole, which says nothing of a large one.
  await query('set enable_seqscan = off');
});
afterAll(stopDatabase);

/** Fills all tables with copies of those who were there at the first call: the same lives, with ids of their own. */
async function addStrangers(first: number, last: number): Promise<void> {
  // What strangers wait for is the clock's work.
  await query('update private.events set done_at = now(); delete from private.file_trash');
  await query(`
    create schema if not exists lives;
    do $do$
    declare
      filled record;
    begin
      set local session_replication_role = replica;
      for filled in
        select c.oid::regclass as name, format('lives.%I', nspname || '_' || relname) as lives,
          string_agg(quote_ident(attname), ', ') as columns,
          string_agg(case
            when attname in ('username', 'invite_code', 'code', 'email') then
              format('upper(left(md5(%I || stranger), 20))', attname)
            when typcategory in ('U', 'S', 'A') then format(
              $$regexp_replace(%I::text, '([0-9a-f]{8}(-[0-9a-f]{4}){4})[0-9a-f]{8}', '\\1' || stranger, 'g')::%s$$,
              attname, format_type(atttypid, atttypmod)
            )
            else quote_ident(attname)
          end, ', ') as copies
        from pg_class c join pg_namespace n on n.oid = relnamespace join pg_attribute on attrelid = c.oid
          join pg_type t on t.oid = atttypid
        where relkind = 'r' and (nspname in ('public', 'private', 'storage') or c.oid = 'auth.users'::regclass)
          and relname not in ('reserved_usernames', 'buckets', 'file_trash')
          and attnum > 0 and not attisdropped and attgenerated = '' and attidentity = ''
        group by c.oid, nspname, relname
      loop
        execute format('create table if not exists %s as table %s', filled.lives, filled.name);
        execute format(
          'insert into %s (%s) select %s from %s cross join generate_series(%s, %s) stranger on conflict do nothing',
          filled.name, filled.columns, filled.copies, filled.lives, 10000000 + ${first}, 10000000 + ${last}
        );
      end loop;
    end $do$`);
  await query('vacuum analyze');
}

type Pages = Map<string, number>;

async function pagesRead(): Promise<Pages> {
  await query('select pg_stat_force_next_flush()');
  const rows = await query<{ name: string; pages: number }>(`
    select relid::regclass::text as name,
      (heap_blks_read + heap_blks_hit + coalesce(idx_blks_read + idx_blks_hit, 0))::integer as pages
    from pg_statio_user_tables`);
  return new Map(rows.map(({ name, pages }) => [name, pages]));
}

/** How many pages of each table every step of a life reads. */
async function live(): Promise<Pages> {
  // Not before the backend is there: the app's client asks for its address at once.
  const { liveWithHovi } = require('./everyday') as typeof import('./everyday');
  const costs: Pages = new Map();
  await liveWithHovi(async (step, deed) => {
    const before = await pagesRead();
    const answer = await deed();
    for (const [table, pages] of await pagesRead()) {
      costs.set(`${step} reads ${table}`, pages - (before.get(table) ?? 0));
    }
    return answer;
  });
  return costs;
}

/** A new row finds its place in an index by other pages each time. */
const LEEWAY = 30;

test('nothing that people do or read costs more for the strangers around them', async () => {
  await live();
  await addStrangers(1, 300);
  const few = await live();
  await addStrangers(301, 1200);
  const dearer = async () =>
    [...(await live())]
      .map(([step, pages]) => ({ step, many: pages, few: few.get(step) ?? 0 }))
      .filter((cost) => cost.many > cost.few + LEEWAY);
  const found = await dearer();
  // The backend's own clock may have read meanwhile, but not at the same step again.
  const again = found.length ? new Set((await dearer()).map(({ step }) => step)) : new Set();
  expect(found.filter(({ step }) => again.has(step))).toEqual([]);
});
