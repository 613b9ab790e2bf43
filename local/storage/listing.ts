/*
 * Shows the flat object names of a bucket as the contents of one folder. A query run as the caller
 * reads the rows under the folder and cuts the folder's own part off their names. What lies deeper
 * is folded into one entry for its subfolder. Search, order and paging come after that, in memory,
 * since a page cut by the database would count objects and not entries.
 */
import type { Backend } from '../backend';
import type { Call } from '../http';
import { StorageFailure } from './errors';

type Entry = {
  name: string;
  id: string | null;
  updated_at: Date | null;
  created_at: Date | null;
  last_accessed_at: Date | null;
  metadata: object | null;
};

const COLUMNS = ['name', 'updated_at', 'created_at', 'last_accessed_at'] as const;

/** What lies directly in a folder, as far as the caller may read it; folders stand first and have no id. */
export async function listFolder(
  backend: Backend,
  call: Call,
  bucket: string,
  input: Record<string, unknown>,
): Promise<Entry[]> {
  const { prefix = '', limit = 100, offset = 0, search = '', sortBy } = input;
  const { column = 'name', order = 'asc' } = (sortBy ?? {}) as Record<string, string>;
  const sortColumn = COLUMNS.find((known) => known === column);
  if (typeof prefix !== 'string' || typeof search !== 'string' || !sortColumn) {
    throw new StorageFailure(400, 'invalid_request', 'prefix, search or sortBy is not valid');
  }
  // The closing slash keeps neighbours out: photos becomes photos/, and photos-old/a.png does not
  // start with that.
  const folder = prefix && !prefix.endsWith('/') ? `${prefix}/` : prefix;
  const rows = await backend.asCaller(call, async (tx) => {
    const found = await tx.query<Entry>(
      `select substr(name, length($2) + 1) as name, id, updated_at, created_at, last_accessed_at, metadata
       from storage.objects where bucket_id = $1 and starts_with(name, $2)`,
      [bucket, folder],
    );
    return found.rows;
  });
  const entries = new Map<string, Entry>();
  for (const row of rows) {
    // Of a/b.png the entry is a, and the rest makes it a folder; more objects below a meet the
    // same map key.
    const [name = '', ...below] = row.name.split('/');
    if (!name.toLowerCase().startsWith(search.toLowerCase())) continue;
    const nothing = { id: null, updated_at: null, created_at: null, last_accessed_at: null, metadata: null };
    entries.set(name, below.length ? { name, ...nothing } : row);
  }
  const direction = order === 'desc' ? -1 : 1;
  const key = (entry: Entry) => entry[sortColumn] ?? '';
  // A missing id counts 0 and a present one 1, so folders lead in descending order too; direction
  // turns only the second comparison.
  return [...entries.values()]
    .sort((a, b) => Number(!!a.id) - Number(!!b.id) || (key(a) < key(b) ? -direction : direction))
    .slice(Number(offset) || 0, (Number(offset) || 0) + (Number(limit) || 100));
}
