import type { Row } from '@/database';
import { dateStr, shortDate } from '@/money/dates';
import type { NameOf } from '@/money/person-labels';
import type { IdSet } from '../id-set';

/** One line of a trip's list; open while `done_at` is null. */
export type ChecklistItemRecord = Row<'checklist_items'> & {
  comments: Pick<Row<'checklist_comments'>, 'id' | 'photo_path' | 'created_at'>[];
};

export const TITLE_MAX = 120;
export const NOTE_MAX = 1000;

/** Offered while a list is empty. */
export const CHECKLIST_SUGGESTIONS = ['Passports', 'Chargers', 'Sunscreen'] as const;

type Item = ChecklistItemRecord;

export const isDone = ({ done_at }: Pick<Item, 'done_at'>) => done_at !== null;

/** May come out empty. */
export const cleanTitle = (text: string) => text.replace(/\s+/g, ' ').trim().slice(0, TITLE_MAX);

/** The item as it will be once its tick is saved. */
export function withTick(item: Item, done: boolean, userId: string, now = new Date()): Item {
  if (done === isDone(item)) return item;
  return { ...item, done_by: done ? userId : null, done_at: done ? now.toISOString() : null };
}

export const progressOf = (items: readonly Item[]) => ({
  done: items.filter(isDone).length,
  total: items.length,
});

export function progressLabel(done: number, total: number): string {
  if (total <= 0) return '';
  return done >= total ? 'All done 🎉' : `${done} of ${total} packed`;
}

const bySortKey = (a: Item, b: Item) => a.sort_key - b.sort_key;

/** Parts the list into its card and the fold below; an item just ticked stays in its place while it settles. */
export function splitList(items: readonly Item[], settling: IdSet) {
  const inCard = (item: Item) => !isDone(item) || settling.has(item.id);
  return {
    card: items.filter(inCard).sort(bySortKey),
    fold: items
      .filter((item) => !inCard(item))
      .sort((a, b) => Date.parse(b.done_at ?? '') - Date.parse(a.done_at ?? '')),
  };
}

/** "now", "5m", "3h", "6d", then the day. */
function shortAgo(timestamp: string, now = new Date()): string {
  const at = new Date(timestamp);
  const minutes = Math.floor(Math.max(0, now.getTime() - at.getTime()) / 60_000);
  if (minutes < 1) return 'now';
  if (minutes < 60) return `${minutes}m`;
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return `${hours}h`;
  const days = Math.floor(hours / 24);
  return days < 7 ? `${days}d` : shortDate(dateStr(at));
}

/** Whom a line is about, and what they did when. */
export function metaLine(item: Item, me: string, nameOf: NameOf, now = new Date()) {
  const who = (item.done_at && item.done_by) || item.added_by;
  const name = who === me ? 'You' : nameOf(who);
  const line = item.done_at
    ? `Ticked by ${name} · ${shortAgo(item.done_at, now)}`
    : `Added by ${name} · ${shortAgo(item.created_at, now)}`;
  return { who, line };
}

/** The newest first. */
export const photosOf = (comments: Item['comments']): string[] =>
  [...comments]
    .sort((a, b) => (a.created_at < b.created_at ? 1 : -1))
    .flatMap(({ photo_path }) => photo_path ?? []);
