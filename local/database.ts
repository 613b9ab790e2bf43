/*
 * Opens the embedded Postgres database, either from a folder or in memory, and applies the
 * migrations it still lacks. The platform's own tables come first, because the record of applied
 * migrations is kept among them. Each migration is then compared with that record and is skipped,
 * refused or run. In-memory databases start from a packed empty one that is kept on disk between
 * runs.
 */
import { mkdir, readdir, readFile, rename, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { PGlite } from '@electric-sql/pglite';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';

export const MIGRATIONS = path.join(__dirname, '../supabase/migrations');
const PLATFORM_SQL = path.join(__dirname, 'platform.sql');
/**
 * Climbs from the resolved entry file out of its folder to the package's root. The version read
 * there is part of the archive's name, so another version of the library makes an archive of its
 * own.
 */
const PGLITE = path.join(require.resolve('@electric-sql/pglite'), '../../package.json');
const EMPTY_DATABASE = path.join(__dirname, `../.local/empty-database-${require(PGLITE).version}.tar`);
const extensions = { pgcrypto };

/** Opens the embedded database and brings it up to date; without a folder it lives in memory only. */
export async function openDatabase(folder?: string, migrations = MIGRATIONS): Promise<PGlite> {
  const db = folder ? await PGlite.create({ dataDir: folder, extensions }) : await createInMemory();
  // As the hosted database, wherever this machine stands.
  await db.exec(`set timezone to 'UTC'`);
  // to_regclass gives null for a missing table instead of an error, so the platform's SQL runs
  // only on a database without that table.
  const { rows } = await db.query(`select to_regclass('supabase_migrations.schema_migrations') as made`);
  if (!(rows[0] as { made: string | null }).made) await db.exec(await readFile(PLATFORM_SQL, 'utf8'));
  await applyMigrations(db, migrations);
  return db;
}

/** Making a database takes seconds and unpacking one a fraction, so the first empty one serves all later tests. */
async function createInMemory(): Promise<PGlite> {
  const kept = await readFile(EMPTY_DATABASE).catch(() => null);
  if (kept) return PGlite.create({ loadDataDir: new Blob([kept]), extensions });
  const db = await PGlite.create({ extensions });
  const packed = await db.dumpDataDir('none');
  await mkdir(path.dirname(EMPTY_DATABASE), { recursive: true });
  // Several test processes may do this at once. Each writes under its own process id and renames
  // the finished file, so none reads half an archive.
  const unfinished = `${EMPTY_DATABASE}.${process.pid}`;
  await writeFile(unfinished, Buffer.from(await packed.arrayBuffer()));
  await rename(unfinished, EMPTY_DATABASE);
  return db;
}

async function applyMigrations(db: PGlite, migrations: string): Promise<void> {
  const applied = new Map(
    (
      await db.query<{ version: string; sql: string }>(
        `select version, statements[1] as sql from supabase_migrations.schema_migrations`,
      )
    ).rows.map((row) => [row.version, row.sql]),
  );
  // The order is that of the names as text, so versions need the same number of digits: 10_b.sql
  // would sort before 9_a.sql.
  const files = (await readdir(migrations)).filter((name) => name.endsWith('.sql')).sort();
  for (const file of files) {
    // 0007_add_teams.sql gives version 0007 and, joined again, the name add_teams. The version
    // alone identifies a migration.
    const [version = '', ...name] = file.replace(/\.sql$/, '').split('_');
    const sql = await readFile(path.join(migrations, file), 'utf8');
    const known = applied.get(version);
    if (known === sql) continue;
    if (known !== undefined) {
      throw new Error(
        `${file} has changed since this database was made. Begin anew with: npm start -- --fresh`,
      );
    }
    // The migration and its record are committed together. If either fails, both are undone and
    // the next start tries this file again, while earlier files stay applied.
    try {
      await db.transaction(async (tx) => {
        await tx.exec(sql);
        await tx.query(
          `insert into supabase_migrations.schema_migrations (version, name, statements) values ($1, $2, array[$3])`,
          [version, name.join('_'), sql],
        );
      });
    } catch (error) {
      throw new Error(`${file}: ${describe(error, sql)}`, { cause: error });
    }
  }
}

/** The database's message with the line it points at. */
function describe(error: unknown, sql: string): string {
  const { message, detail, position, where } = error as Record<string, string | undefined>;
  const line = position ? ` (line ${sql.slice(0, Number(position)).split('\n').length})` : '';
  return [message + line, detail, where].filter(Boolean).join('\n');
}
