/** Shares that stay as they are while the others are divided anew. */
import { equalSplit } from './split';

type Cents = ReadonlyMap<string, number>;

export const sumOf = (cents: Cents): number => [...cents.values()].reduce((sum, part) => sum + part, 0);

/**
 * Puts the kept shares into a split; what that takes or leaves is divided between the others, of whom nobody has to
 * give more than they have. On a receipt it is the matter of `sharers`, who share what no line explains.
 */
export function withKept(
  totalCents: number,
  split: Cents,
  kept: Cents,
  sharers: readonly string[] = [],
): Map<string, number> {
  if (kept.size === 0) return new Map(split);
  const others = new Map([...split].filter(([id]) => !kept.has(id)));
  let rest = totalCents - sumOf(kept) - sumOf(others);
  const gives = rest < 0;
  while (rest !== 0) {
    const able = [...others].filter(([, cents]) => (gives ? cents > 0 : cents !== 0)).map(([id]) => id);
    if (able.length === 0) break;
    const sharing = able.filter((id) => sharers.includes(id));
    for (const [id, cents] of equalSplit(rest, sharing.length ? sharing : able)) {
      const own = others.get(id)!;
      const part = gives ? Math.max(cents, -own) : cents;
      others.set(id, own + part);
      rest -= part;
    }
  }
  return new Map([...others, ...kept]);
}
