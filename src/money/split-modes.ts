import { daysInMonth } from './dates';
import { itemsToSplitInput, type OwnedLine, receiptSplit } from './receipt-shares';
import type { MembershipRow, SplitMode } from './records';
import {
  equalSplit,
  proratedSplit,
  sharesSplit,
  spreadSplit,
  type WeightsById,
  weightedIds,
  weightedSplit,
} from './split';

/** The length of a period that nothing tells. */
const USUAL_PERIOD_DAYS = 30;

export type SplitRequest = {
  amountCents: number;
  mode: SplitMode;
  members: readonly MembershipRow[];
  payerId: string;
  /** The chosen people, for "selected" and "custom"; nobody chosen means everybody. */
  selectedIds?: readonly string[];
  /** For "shares". */
  weights?: WeightsById;
  rng?: () => number;
  /** In which order people get the odd cents. */
  roundingOrder?: readonly string[];
  /** Days at home, for "prorated"; whoever is missing was home all the time. */
  presence?: ReadonlyMap<string, number>;
  periodDays?: number;
  month?: string;
  /** Receipt lines, for "custom". */
  items?: readonly OwnedLine[];
};

/** Each member's share in cents by the split mode chosen for an expense. */
export function computeSplitsCents(request: SplitRequest): Map<string, number> {
  const { amountCents, mode, payerId, selectedIds = [], weights = {}, rng, presence, items } = request;
  const active = request.members.filter((member) => !member.left_at).map((member) => member.user_id);
  const chosen = selectedIds.length > 0 ? selectedIds : active;

  if (mode === 'custom' && items) {
    return receiptSplit(amountCents, itemsToSplitInput(items), chosen, payerId);
  }
  if (mode === 'prorated') {
    const period = request.periodDays ?? (request.month ? daysInMonth(request.month) : USUAL_PERIOD_DAYS);
    const days = new Map(active.map((id) => [id, presence?.get(id) ?? period]));
    if ([...days.values()].some((atHome) => atHome > 0)) {
      return covered(request, [...days.keys()], [...days.values()], () => proratedSplit(amountCents, days));
    }
  }
  if (mode === 'shares') {
    const ids = weightedIds(weights);
    if (ids.length === 0 || rng) return weightedSplit(amountCents, weights, active, rng);
    const idWeights = ids.map((id) => weights[id] ?? 0);
    return covered(request, ids, idWeights, () => sharesSplit(amountCents, ids, weights));
  }
  const sharers = mode === 'selected' ? chosen : active;
  const once = sharers.map(() => 1);
  return covered(request, sharers, once, () => equalSplit(amountCents, sharers));
}

/** Lets the rounding order decide who gets the odd cents, if it names anybody who takes part. */
function covered(
  { amountCents, roundingOrder = [] }: SplitRequest,
  ids: readonly string[],
  weights: readonly number[],
  otherwise: () => Map<string, number>,
): Map<string, number> {
  const takesPart = ids.some((id, index) => (weights[index] ?? 0) > 0 && roundingOrder.includes(id));
  return takesPart ? spreadSplit(amountCents, ids, weights, roundingOrder) : otherwise();
}
