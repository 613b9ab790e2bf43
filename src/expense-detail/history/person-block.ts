import { textOrder } from '@/money/text';
import type { HistoryGroup } from './groups';
import type { ExpenseSnapshot } from './records';

/** What an edit did to one person's share, in cents; null where they had none. */
export type ShareChange = { userId: string; from: number | null; to: number | null; delta: number };

export type PersonBlock = { people: ShareChange[]; total: { from: number; to: number } };

/** Who gained or lost by an edit: the viewer first, then the largest changes. Null when the edit doesn't tell. */
export function personBlock(group: HistoryGroup, viewerId: string | null | undefined): PersonBlock | null {
  const before = group.entries[0]?.before;
  const after = group.entries.at(-1)?.after;
  if (group.legacy || !before || !after) return null;

  const old = sharesOf(before);
  const now = sharesOf(after);
  const people = Object.keys({ ...old, ...now })
    .map((userId) => {
      const from = old[userId] ?? null;
      const to = now[userId] ?? null;
      return { userId, from, to, delta: (to ?? 0) - (from ?? 0) };
    })
    .filter(({ from, to }) => from !== to)
    .sort(
      (a, b) =>
        Number(b.userId === viewerId) - Number(a.userId === viewerId) ||
        Number(b.from !== null) - Number(a.from !== null) ||
        Math.abs(b.delta) - Math.abs(a.delta) ||
        textOrder(a.userId, b.userId),
    );
  return { people, total: { from: before.amount_cents, to: after.amount_cents } };
}

/** A deleted expense is shared by nobody. */
export const sharesOf = ({ deleted, splits }: ExpenseSnapshot): Record<string, number> =>
  deleted ? {} : splits;
