import type { NameOf } from '@/money/person-labels';
import { textOrder } from '@/money/text';
import type { PersonFace } from '@/ui/people';
import type { ExpenseHistoryRecord } from './records';

/** Changes by one person that follow each other more closely than this are one edit. */
export const GROUP_GAP_MS = 600_000;

/** One person's burst of changes. */
export type HistoryGroup = {
  /** The id and time of its newest row. */
  id: string;
  at: string;
  actorId: string | null;
  approvedBy: string | null;
  kind: ExpenseHistoryRecord['kind'];
  legacy: boolean;
  /** The oldest first. */
  entries: ExpenseHistoryRecord[];
};

/** What it takes to tell of the edits: who is who, who reads, and in which currency. */
export type HistoryContext = {
  /** Answers for every id. */
  person: (userId: string) => PersonFace;
  nameOf: NameOf;
  viewerId: string | null;
  currency: string;
  isTrip: boolean;
  /** The expense's present receipt photo. */
  currentPhoto: string | null;
};

/** The edits of an expense, the newest first. */
export function groupHistory(rows: readonly ExpenseHistoryRecord[]): HistoryGroup[] {
  const groups: HistoryGroup[] = [];
  for (const row of shown(rows)) {
    const last = groups.at(-1);
    if (last && joins(last, row)) {
      last.entries.push(row);
      last.id = row.id;
      last.at = row.created_at;
      if (row.kind !== last.kind) last.kind = 'edit';
    } else {
      groups.push({
        id: row.id,
        at: row.created_at,
        actorId: row.actor_id,
        approvedBy: row.approved_by,
        kind: row.kind,
        legacy: row.legacy,
        entries: [row],
      });
    }
  }
  return groups.reverse();
}

/** The edit that a row belongs to. */
export const groupOf = (groups: readonly HistoryGroup[], rowId: string | null | undefined) =>
  (rowId && groups.find(({ entries }) => entries.some(({ id }) => id === rowId))) || null;

const shown = (rows: readonly ExpenseHistoryRecord[]) =>
  rows
    .filter(({ kind }) => kind !== 'delete' && kind !== 'restore')
    .sort((a, b) => textOrder(a.created_at, b.created_at) || textOrder(a.id, b.id));

const GROWING: readonly string[] = ['edit', 'late_join'];

const joins = (group: HistoryGroup, row: ExpenseHistoryRecord) =>
  row.actor_id === group.actorId &&
  row.approved_by === group.approvedBy &&
  row.legacy === group.legacy &&
  GROWING.includes(group.kind) &&
  GROWING.includes(row.kind) &&
  Date.parse(row.created_at) - Date.parse(group.at) < GROUP_GAP_MS;
