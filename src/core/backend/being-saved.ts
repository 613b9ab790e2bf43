import { recall, remember } from '@/platform/plain-store';
import { supabase } from './client';

const KEY = 'hovi:being-saved:v1';
/** Later nobody would know what it was about. */
const TOLD_MS = 60_000;

/** The row that is there once something is saved. */
type Row = { table: 'personal_entries' | 'personal_splits'; match: Record<string, string> };

/** Notes on the phone what is being saved: whoever reloads the page meanwhile finds an empty form. */
export async function notedWhileSaving<Saved>(row: Row, save: () => Promise<Saved>): Promise<Saved> {
  await remember(KEY, JSON.stringify({ ...row, at: Date.now() }));
  const saved = await save();
  await remember(KEY, null);
  return saved;
}

/** Whether something is stored whose answer had not come when the app ended, a moment ago. */
export async function wasSavedAfterAll(): Promise<boolean> {
  const noted = await recall(KEY);
  if (!noted) return false;
  await remember(KEY, null);
  const { table, match, at } = JSON.parse(noted) as Row & { at: number };
  if (Date.now() - at > TOLD_MS) return false;
  const { data } = await supabase.from(table).select('id').match(match).throwOnError();
  return data.length > 0;
}
