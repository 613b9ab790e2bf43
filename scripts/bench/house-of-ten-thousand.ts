/*
 * Fills a Postgres database with houses of very different histories and returns the ids needed to
 * look at two of them. One long SQL script does the work: ids are computed from kind, house and
 * row, so tables can point at each other without looking anything up. The same formula later
 * yields the ids of houses 1 and 2. The database must start empty, as a second run would meet the
 * same ids.
 */
import type { PGlite } from '@electric-sql/pglite';

/** A house, the member who looks at it, and its latest settle-up. */
export type Home = { house: string; viewer: string; lastSettlement: string };

/** Numbered ids, so that every table can be filled by itself: kind, house, row. */
const ID = (kind: string, house: string, row = '0') =>
  `format('%s-%s-4000-8000-%s', lpad(to_hex(${kind}), 8, '0'), '0000',
     lpad(to_hex(${house}), 5, '0') || lpad(to_hex(${row}), 7, '0'))::uuid`;

/**
 * Strings, because they are pasted into SQL as expressions. Person 1 of house 1 becomes
 * 00000001-0000-4000-8000-000010000001.
 */
const [PERSON, HOUSE, SETTLEMENT, EXPENSE] = ['1', '2', '3', '4'] as const;
/**
 * Tied to the amounts in the script: an expense of 12 is split into shares of 2, which add up only
 * with six people.
 */
const PEOPLE = 6;

/** Houses 1 and 2 are alike but for the length of their history. */
const housesBeside = (others: number) => `
  create temporary table bench_house as
  select h, case h when 1 then 10000 when 2 then 100 else 20 end as settled,
    case when h <= 2 then 200 else 10 end as open
  from generate_series(1, ${others + 2}) h`;

/**
 * Expenses count back from today, with the open ones first. In house 1, numbers 1 to 200 are open,
 * 201 to 300 belong to settle-up 1 and 301 starts settle-up 2, thanks to whole-number division.
 * Sorting by day before house mixes the houses' rows in the table, as daily use would.
 */
const FILL = `
  insert into public.profiles (id, name)
  select ${ID(PERSON, 'h', 'p')}, 'Person ' || p from bench_house, generate_series(1, ${PEOPLE}) p
  on conflict (id) do nothing;

  insert into public.houses (id, type, name, created_by)
  select ${ID(HOUSE, 'h')}, 'house', 'House ' || h, ${ID(PERSON, 'h', '1')} from bench_house;

  insert into public.house_members (house_id, user_id, role, is_house)
  select ${ID(HOUSE, 'h')}, ${ID(PERSON, 'h', 'p')}, case p when 1 then 'admin' else 'member' end, true
  from bench_house, generate_series(1, ${PEOPLE}) p;

  -- A settle-up for every hundred expenses.
  insert into public.settlements (id, house_id, start_date, end_date, status, created_at, closed_at)
  select ${ID(SETTLEMENT, 'h', 's')}, ${ID(HOUSE, 'h')}, today - (s + 1) * 14, today - s * 14 - 1, 'closed',
    now() - s * interval '14 days', now()
  from bench_house, (select current_date as today) d, generate_series(1, ceil(settled / 100.0)::integer) s;
  insert into public.settlement_transfers (settlement_id, house_id, from_user, to_user, amount, status)
  select id, house_id, ${ID(PERSON, '1', '2')}, ${ID(PERSON, '1', '1')}, 10, 'received' from public.settlements;

  create temporary table bench_expense as
  select h, e, ${ID(EXPENSE, 'h', 'e')} as id, ${ID(HOUSE, 'h')} as house_id,
    case when e > open then ${ID(SETTLEMENT, 'h', '(e - open + 99) / 100')} end as settlement_id,
    current_date - (case when e > open then 14 + (e - open) * 14 / 100 else e * 14 / open end) as day
  from bench_house, generate_series(1, open + settled) e;
  insert into public.expenses
    (id, house_id, paid_by, created_by, description, amount, expense_date, category, split_mode, settlement_id,
      created_at)
  select id, house_id, ${ID(PERSON, 'h', `(e % ${PEOPLE}) + 1`)}, ${ID(PERSON, 'h', '1')}, 'Expense ' || e, 12, day,
    'groceries', 'equal', settlement_id, day + interval '12 hours' - e * interval '1 second'
  from bench_expense order by day, h;
  insert into public.expense_splits (expense_id, user_id, amount, house_id)
  select id, ${ID(PERSON, 'h', 'p')}, 2, house_id from bench_expense, generate_series(1, ${PEOPLE}) p
  order by day, h;

  insert into public.expense_comments (house_id, expense_id, author_id, body, created_at)
  select house_id, id, ${ID(PERSON, 'h', '2')}, 'Thanks', day from bench_expense where h <= 2;
  insert into public.notifications (user_id, house_id, kind, title, body, created_at, read_at)
  select ${ID(PERSON, 'h', '1')}, house_id, 'expenses', 'New', 'Expense', day, case when e > 100 then now() end
  from bench_expense;
  insert into public.checklist_items (group_id, title, added_by)
  select ${ID(HOUSE, 'h')}, 'Thing ' || n, ${ID(PERSON, 'h', '1')} from bench_house, generate_series(1, 20) n;`;

/**
 * Fills an empty database with a house of 10,000 settled and 200 open expenses, one that has settled up only once,
 * and other small ones.
 */
export async function fillHouses(db: PGlite, others = 1000): Promise<{ aged: Home; young: Home }> {
  // The replica role ends with the transaction. Foreign keys are checked by triggers too, so while
  // it lasts the script itself must keep references right.
  await db.transaction(async (tx) => {
    // Rows are written as they end up: the triggers that make and check them one by one are not what is measured.
    await tx.exec(`set local session_replication_role = replica; ${housesBeside(others)}; ${FILL}
      drop table bench_house, bench_expense;`);
  });
  // Vacuum cannot run inside a transaction, so it waits until here. Analyze gives the planner
  // fresh figures about the new rows.
  await db.exec('vacuum analyze');
  const home = async (number: number): Promise<Home> => {
    // The casts tell Postgres which to_hex is meant. Settle-up 1 is the latest, because they are
    // numbered backwards from today.
    const { rows } = await db.query<Home>(
      `select ${ID(HOUSE, '$1::integer')} as house, ${ID(PERSON, '$1::integer', '1')} as viewer,
         ${ID(SETTLEMENT, '$1::integer', '1')} as "lastSettlement"`,
      [number],
    );
    // A select without a from clause yields exactly one row.
    return rows[0]!;
  };
  return { aged: await home(1), young: await home(2) };
}
