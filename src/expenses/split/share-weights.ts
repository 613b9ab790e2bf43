import { MAX_SPLIT_WEIGHT } from '@/money/split';

/** Whole shares by person; whoever is missing has one. */
export type Weights = Readonly<Record<string, number>>;

export const weightOf = (weights: Weights, userId: string) => weights[userId] ?? 1;

export const shareWeights = (ids: readonly string[], weights: Weights): Record<string, number> =>
  Object.fromEntries(ids.map((id) => [id, weightOf(weights, id)]));

/** The people who take part. */
export const shareTable = (ids: readonly string[], weights: Weights): string[] =>
  ids.filter((id) => weightOf(weights, id) > 0);

/** One share more or less; the same weights when that is not possible. The last one in can't be taken out. */
export function steppedWeights(
  ids: readonly string[],
  weights: Weights,
  userId: string,
  step: -1 | 1,
  most = MAX_SPLIT_WEIGHT,
): Weights {
  const held = weightOf(weights, userId);
  const next = Math.min(Math.max(held + step, 0), most);
  if (next === held || (next === 0 && shareTable(ids, weights).length <= 1)) return weights;
  return { ...weights, [userId]: next };
}
