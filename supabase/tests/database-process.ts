// A backend of its own for tests that look behind the interface. The embedded database does not run inside the test
// runner, so this is a process that takes SQL and answers the rows of its last statement.
import { PUBLISHABLE_KEY } from '../../local/backend';
import { startServer } from '../../local/server';
import { fillHouses } from '../../scripts/bench/house-of-ten-thousand';

async function main(): Promise<void> {
  const { url, backend } = await startServer({ port: 0 });
  const { db, secrets } = backend;
  const home = process.argv.includes('--houses') ? (await fillHouses(db, 200)).aged : undefined;
  process.on('message', (sql: string) => {
    db.exec(sql).then(
      (results) => process.send!({ rows: results.at(-1)!.rows }),
      (error: Error) => process.send!({ error: error.message }),
    );
  });
  process.once('disconnect', () => process.exit());
  process.send!({ home, url, key: PUBLISHABLE_KEY, secret: secrets.secretKey });
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
