/** Where receipt lines stand: everybody's own together, then what is shared, then what changes the whole bill. */
import type { NameOf } from '@/money/person-labels';
import { nameOrder } from '@/money/text';
import { joinNames } from '@/ui/people/faces';
import { assigneesOf, isDeleted, type LineState } from './line-state';

/** The viewer first, then by name. */
export const personOrder = (ids: readonly string[], nameOf: NameOf, meId?: string | null): string[] =>
  [...ids].sort(byPerson(nameOf, meId));

function byPerson(nameOf: NameOf, meId?: string | null) {
  return (a: string, b: string): number => {
    if (a === b) return 0;
    if (meId && (a === meId || b === meId)) return a === meId ? -1 : 1;
    return nameOrder(nameOf(a), nameOf(b)) || (a < b ? -1 : 1);
  };
}

/** The same for lines of the same people. */
const ownerSetKey = (state: LineState): string | null => [...assigneesOf(state)].sort().join('|') || null;

export type ItemOrder = {
  assigned: number[];
  rest: number[];
  /** A line stands between the two. */
  rule: boolean;
  adjustments: number[];
};

export function itemDisplayOrder(
  states: readonly LineState[],
  nameOf: NameOf,
  showRemoved = false,
  meId?: string | null,
  adjustmentFlags: readonly boolean[] = [],
): ItemOrder {
  const compare = byPerson(nameOf, meId);
  const groups = new Map<string, { members: string[]; lines: number[] }>();
  const rest: number[] = [];
  const adjustments: number[] = [];
  states.forEach((state, index) => {
    if (isDeleted(state) && !showRemoved) return;
    const key = ownerSetKey(state);
    if (adjustmentFlags[index]) adjustments.push(index);
    else if (key === null) rest.push(index);
    else {
      const group = groups.get(key) ?? { members: [...assigneesOf(state)].sort(compare), lines: [] };
      group.lines.push(index);
      groups.set(key, group);
    }
  });
  const assigned = [...groups.values()]
    .sort((a, b) => a.members.length - b.members.length || comparePeople(a.members, b.members, compare))
    .flatMap(({ lines }) => lines);
  return { assigned, rest, rule: assigned.length > 0 && rest.length > 0, adjustments };
}

function comparePeople(a: string[], b: string[], compare: (a: string, b: string) => number): number {
  const different = a.findIndex((id, index) => id !== b[index]);
  return different < 0 ? 0 : compare(a[different] ?? '', b[different] ?? '');
}

/** Where each line stands (-1: nowhere) and whose it is, to tell later which ones moved. */
export type DrawnRows = ReadonlyMap<number, { state: string; at: number }>;

export const drawnRows = (
  uids: readonly number[],
  states: readonly LineState[],
  order: readonly number[],
): DrawnRows =>
  new Map(
    uids.map((uid, index) => {
      const state = states[index] ?? 'shared';
      const name = ownerSetKey(state) ?? (isDeleted(state) ? 'deleted' : 'shared');
      return [uid, { state: name, at: order.indexOf(index) }];
    }),
  );

/** Whether any line changed hands, and which of these stand elsewhere for it. */
export function movedRows(before: DrawnRows, after: DrawnRows): { changed: boolean; moved: number[] } {
  const both = [...after].flatMap(([uid, row]) => {
    const old = before.get(uid);
    return old ? [{ uid, row, old }] : [];
  });
  return {
    changed: both.some(({ row, old }) => row.state !== old.state),
    moved: both
      .filter(({ row, old }) => row.state !== old.state && row.at !== -1 && row.at !== old.at)
      .map(({ uid }) => uid),
  };
}

/** "Nobody", "Everyone", "You & Ben" */
export function sharedLabel(
  sharerIds: readonly string[],
  orderedIds: readonly string[],
  labelOf: NameOf,
): string {
  const sharers = orderedIds.filter((id) => sharerIds.includes(id));
  if (sharers.length === 0) return 'Nobody';
  if (sharers.length === orderedIds.length && orderedIds.length > 1) return 'Everyone';
  return joinNames(sharers.map(labelOf));
}

/** A person's part of what is shared, where there is any to speak of. */
export function shareOfPool(pooled: ReadonlyMap<string, number>, userId: string): number | null {
  const cents = pooled.get(userId) ?? 0;
  return cents > 0 ? cents : null;
}
