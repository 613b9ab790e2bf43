// What the REST interface adds to a simple read: the same query straight in the embedded database, with the same
// role and claims, against the same read over HTTP, taken in turns in one run.
import { Agent, get } from 'node:http';
import { performance } from 'node:perf_hooks';
import { PUBLISHABLE_KEY } from '../../local/backend';
import { startServer } from '../../local/server';
import { signToken } from '../../local/tokens';

/**
 * That makes 40 rounds of 50 reads, or 2000 timed reads each way.
 */
const ROUNDS = 40;
const READS = 50;
const MOST = 2;

async function main(): Promise<void> {
  const server = await startServer({ port: 0 });
  const { db, asCaller, secrets } = server.backend;
  const id = 'aaaaaaaa-0000-4000-8000-000000000001';
  await db.query(
    `insert into auth.users (id, email, raw_user_meta_data) values ($1, 'ada@example.com', '{"name":"Ada"}')`,
    [id],
  );
  // `exp` counts in seconds, hence the division, and lies an hour ahead so that the token outlasts
  // the run.
  const claims = { sub: id, role: 'authenticated', exp: Math.floor(Date.now() / 1000) + 3600 };
  const caller = { role: 'authenticated' as const, claims };

  const direct = () =>
    asCaller({ caller }, (tx) => tx.query('select id, name from public.profiles where id = $1', [id]));
  // One socket is kept open for all reads, so the cost of connecting isn't part of what is
  // measured.
  const agent = new Agent({ keepAlive: true, maxSockets: 1 });
  const headers = { apikey: PUBLISHABLE_KEY, authorization: `Bearer ${signToken(claims, secrets.jwt)}` };
  const overHttp = () =>
    new Promise<string>((resolve, reject) => {
      // The promise resolves once the whole body has arrived, so receiving it is part of the time.
      get(`${server.url}/rest/v1/profiles?select=id,name&id=eq.${id}`, { agent, headers }, (response) => {
        let body = '';
        response
          .setEncoding('utf8')
          .on('data', (chunk) => (body += chunk))
          .on('end', () => resolve(body));
      }).on('error', reject);
    });
  // An answer without the row would make the comparison worthless. This first read also opens the
  // connection before any timing starts.
  if (!(await overHttp()).includes('Ada')) throw new Error('The read over HTTP does not find its row.');

  const [directly, served]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    directly.push(await timeOf(direct));
    served.push(await timeOf(overHttp));
  }
  const [base, cost] = [median(directly), median(served)];
  console.log(
    `directly ${base.toFixed(2)} ms, over HTTP ${cost.toFixed(2)} ms: ${(cost / base).toFixed(2)} times`,
  );
  // With 1.00 ms directly, 2.00 over HTTP passes and 2.01 fails. The exit code alone is set, so
  // the clean-up below still runs.
  if (cost > base * MOST) {
    console.error(`A simple read may cost at most ${MOST} times the direct query.`);
    process.exitCode = 1;
  }
  agent.destroy();
  await server.stop();
}

/**
 * Gives the mean of 50 reads made one after the other, in milliseconds for a single read.
 */
async function timeOf(read: () => Promise<unknown>): Promise<number> {
  const start = performance.now();
  for (let count = 0; count < READS; count++) await read();
  return (performance.now() - start) / READS;
}

/**
 * Sorts the given array in place. Of an even number it takes the upper middle value: with 40
 * rounds, the one at index 20.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!;

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
