import { amountsKeyOf } from '@/money/per-person-amounts';
import { type Part, roundingCover, roundingOf, roundingOrder } from '@/money/rounding';

/** Who got the odd cents of a saved split: as long as its total and its people stay, they get them again. */
export type HeldRounding = { key: string; order: string[] };

export type Weights = Readonly<Record<string, number>>;

export function heldRounding(
  totalCents: number,
  shares: readonly Part[],
  weights: Weights | null,
): HeldRounding | null {
  const cover = roundingCover(totalCents, shares, weights);
  if (!cover) return null;
  const ids = shares.map(({ id }) => id);
  const order = [...ids].sort((a, b) => roundingOf(cover, b) - roundingOf(cover, a));
  return { key: amountsKeyOf(totalCents, ids), order };
}

/** The people in the order in which they get odd cents. */
export const friendOrder = (
  seed: string,
  ids: readonly string[],
  totalCents: number,
  held: HeldRounding | null | undefined,
): string[] => (held?.key === amountsKeyOf(totalCents, ids) ? held.order : roundingOrder(seed, ids));
