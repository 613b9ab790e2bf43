// Applies every migration to an empty database in memory and says which line fails.
import { openDatabase } from './database';

openDatabase()
  .then((db) => db.close())
  .then(() => console.log('All migrations apply.'))
  .catch((error: Error) => {
    console.error(error.message);
    process.exitCode = 1;
  });
