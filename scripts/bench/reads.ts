// What the screens of a house read, in one with ten thousand settled expenses and in one that has settled up once,
// against plain queries for the same rows: by their keys and without row rights. They take turns in one run, and the
// fastest round of each counts.
import { performance } from 'node:perf_hooks';
import type { Caller } from '../../local/http';
import { createRest } from '../../local/rest';
import { startServer } from '../../local/server';
import { fillHouses, type Home } from './house-of-ten-thousand';

const ROUNDS = 15;
/** How much longer a read may take for a house's age. */
const MOST = 1.5;

/** A table and its query, or a function, its arguments and what is read of its rows. */
type Read = [table: string, query: string] | [`rpc/${string}`, arguments: object, query?: string];

/** What a function works out, straight from the tables. */
const PLAIN_SUMS: Record<string, string> = {
  'rpc/open_period_summary': `
    select sum(amount), count(*), min(created_at) from public.expenses
    where house_id = $1 and settlement_id is null and deleted_at is null`,
  'rpc/group_balances': `
    select user_id, sum(amount) from public.expense_splits where expense_id = any (array(
      select id from public.expenses where house_id = $1 and settlement_id is null and deleted_at is null
    )) group by user_id`,
  'rpc/recent_expenses': `
    select * from public.expenses where house_id = $1 and deleted_at is null
    order by expense_date desc, created_at desc limit 8`,
};

/**
 * The id comes last to settle ties: expenses with the same date and creation time still have one
 * order, so a limit cuts at a definite row.
 */
const NEWEST = 'order=expense_date.desc,created_at.desc,id.desc';
const WHOLE = 'select=*,expense_splits(user_id,amount),expense_items(name)';
const openPeriod = ({ house }: Home): Read[] => [
  ['rpc/open_period_summary', { p_house_id: house }],
  ['settlements', `select=id,end_date&house_id=eq.${house}&order=end_date.desc&limit=1`],
];
const balances = ({ house }: Home): Read => ['rpc/group_balances', { p_group: house }];
const lastSettled = ({ lastSettlement }: Home): Read => [
  'expenses',
  `${WHOLE}&settlement_id=eq.${lastSettlement}&order=expense_date.desc`,
];

/**
 * Each screen is a function of the house, so the same reads can be put to the aged and the young
 * one. Their order must not change between calls, because the plain queries find the answer to a
 * read by its place in the list.
 */
const SCREENS: Record<string, (home: Home) => Read[]> = {
  Home: (home) => [
    ['expenses', `select=*&house_id=eq.${home.house}&settlement_id=is.null&${NEWEST}&limit=5`],
    ...openPeriod(home),
    balances(home),
    [
      'expense_edits',
      `select=id,proposal,expenses!inner(id,house_id)&status=eq.pending&expenses.house_id=eq.${home.house}&order=edited_at.desc`,
    ],
    [
      'settlement_transfers',
      `select=*,settlements!inner(house_id)&settlements.house_id=eq.${home.house}&status=eq.pending&or=(from_user.eq.${home.viewer},to_user.eq.${home.viewer})`,
    ],
    ['settlements', `select=*,settlement_transfers(*)&house_id=eq.${home.house}&status=eq.open&limit=1`],
  ],
  'Recent activity': ({ house, viewer }) => [
    [
      'rpc/recent_expenses',
      { p_groups: [house] },
      `select=*,houses!inner(name),expense_splits(amount),payer:profiles!paid_by(name)&expense_splits.user_id=eq.${viewer}&order=expense_date.desc,created_at.desc&limit=8`,
    ],
  ],
  'Activity list': (home) => [
    ['expenses', `${WHOLE}&house_id=eq.${home.house}&settlement_id=is.null&${NEWEST}&limit=50`],
    ...openPeriod(home),
    lastSettled(home),
  ],
  Balances: (home) => [balances(home)],
  // Names neither house nor viewer, so what tells the two houses apart here is only the caller
  // that `person` makes.
  Inbox: () => [
    ['notifications', 'select=*&order=created_at.desc&limit=100'],
    ['notifications', 'select=id&read_at=is.null'],
  ],
  'Trip page': (home) => [
    ['expenses', `${WHOLE}&house_id=eq.${home.house}&settlement_id=is.null&${NEWEST}`],
    lastSettled(home),
    [
      'settlements',
      `select=*,settlement_transfers(*)&house_id=eq.${home.house}&order=created_at.desc&limit=6`,
    ],
    ['checklist_items', `select=*,comments:checklist_comments(id)&group_id=eq.${home.house}&order=sort_key`],
    [
      'expense_comments',
      `select=*,expenses(description)&house_id=eq.${home.house}&order=created_at.desc&limit=200`,
    ],
  ],
};

async function main(): Promise<void> {
  const server = await startServer({ port: 0 });
  const { aged, young } = await fillHouses(server.backend.db);
  const rest = createRest(server.backend);
  // The second element decides the kind of read. An object holds a function's arguments and goes
  // as the JSON body of a POST, with the third element as its query; a string is itself the query
  // of a GET with an empty body.
  const ask = async ([path, asked, query = '']: Read, caller: Caller): Promise<{ id?: string }[]> => {
    const isCall = typeof asked === 'object';
    const { status, body } = await rest({
      method: isCall ? 'POST' : 'GET',
      path,
      query: new URLSearchParams(isCall ? query : asked),
      headers: { 'content-type': 'application/json' },
      body: Buffer.from(isCall ? JSON.stringify(asked) : ''),
      caller,
      origin: server.url,
    });
    // Without this, a read that is refused at once would count as a very fast one.
    if (status >= 300) throw new Error(`${path} answered ${status}: ${JSON.stringify(body)}`);
    return JSON.parse(String(body));
  };

  console.log('read             rows   aged  young        plain');
  for (const [name, readsOf] of Object.entries(SCREENS)) {
    const person = ({ viewer }: Home): Caller => ({
      role: 'authenticated',
      claims: { sub: viewer, role: 'authenticated' },
    });
    // The reads run one after the other, so a screen's time is the sum of its reads, not that of
    // the slowest.
    const read = async (home: Home) => {
      const answers = [];
      for (const one of readsOf(home)) answers.push(await ask(one, person(home)));
      return answers;
    };
    // This reading isn't timed. It supplies the row count for the table and the ids by which
    // `plain` asks for the same rows.
    const answers = await read(aged);
    const plain = async () => {
      for (const [index, [path, asked]] of readsOf(aged).entries()) {
        // A function's rows need not have ids to ask by, so its sum is worked out in SQL instead,
        // with the house as $1.
        if (typeof asked === 'object') await server.backend.db.query(PLAIN_SUMS[path]!, [aged.house]);
        else {
          // `index` pairs a read with its answer. Rows with the ids a1 and b2 give the filter
          // `id=in.(a1,b2)`.
          const keys = answers[index]!.map(({ id }) => id).join();
          // Only the select survives, up to the first `&`:
          // `select=id,end_date&house_id=eq.…&limit=1` becomes `select=id,end_date&id=in.(…)`. The
          // house, the order and the limit fall away, while joined tables stay, since they are
          // named within the select.
          await ask([path, `${/select=[^&]*/.exec(asked)}&id=in.(${keys})`], {
            role: 'service_role',
            claims: {},
          });
        }
      }
    };
    const times = { aged: [] as number[], young: [] as number[], plain: [] as number[] };
    for (let round = 0; round < ROUNDS; round++) {
      times.aged.push(await timeOf(() => read(aged)));
      times.young.push(await timeOf(() => read(young)));
      times.plain.push(await timeOf(plain));
    }
    // Other work on the machine can only lengthen a round, so the shortest comes closest to what
    // the read itself costs.
    const old = Math.min(...times.aged);
    const recent = Math.min(...times.young);
    const least = Math.min(...times.plain);
    // The rows are those of all the screen's reads in the aged house together. With 12.0 ms for
    // the aged house and 10.0 for the young one, the last cell reads × 1.2.
    const cells = [
      answers.flat().length,
      old.toFixed(1),
      recent.toFixed(1),
      `× ${(old / recent).toFixed(1)}`,
    ];
    console.log(
      name.padEnd(15),
      ...cells.map((cell) => String(cell).padStart(6)),
      `${least.toFixed(1).padStart(6)} × ${(old / least).toFixed(1)}`,
    );
    // Against 10.0 ms in the young house, 15.0 still passes and 15.1 fails. The plain time is
    // printed but has no limit. Setting the exit code rather than throwing lets the remaining
    // screens be measured and the server stop.
    if (old > recent * MOST) {
      console.error(`${name}: a long history may cost at most ${MOST} times the time.`);
      process.exitCode = 1;
    }
  }
  await server.stop();
}

async function timeOf(read: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  await read();
  return performance.now() - start;
}

// An error skips `server.stop()`, so the process is ended here and doesn't wait for a server that
// still listens.
main().catch((error) => {
  console.error(error);
  process.exit(1);
});
