// A database of its own with houses in it, for tests that look behind the interface. The embedded database does not run
// inside the test runner, so this is a process that takes SQL and answers the rows of its last statement.
import { openDatabase } from '../../local/database';
import { fillHouses } from '../../scripts/bench/house-of-ten-thousand';

async function main(): Promise<void> {
  const db = await openDatabase();
  const { aged } = await fillHouses(db, 200);
  process.on('message', (sql: string) => {
    db.exec(sql).then(
      (results) => process.send!({ rows: results.at(-1)!.rows }),
      (error: Error) => process.send!({ error: error.message }),
    );
  });
  process.once('disconnect', () => process.exit());
  process.send!(aged);
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
