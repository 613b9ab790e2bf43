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

type Divide = (request: SplitRequest) => Map<string, number>;

type SplitWay = {
  /** Each member's share in cents. */
  divide: Divide;
  /** On a row, and in the filter, which offers them in this order. */
  label: string;
  spoken: string;
  inHistory: string;
  /** On the expense's page. */
  between: (people: number) => string;
};

const between = (people: number) => `Equally between ${people}`;

/** All that tells the ways to split an expense apart, wherever that takes no more than its people. */
export const SPLIT_MODES: Readonly<Record<SplitMode, SplitWay>> = {
  equal: {
    divide: (request) => evenly(request, activeIds(request)),
    label: 'Equal',
    spoken: 'split equally',
    inHistory: 'Equally',
    between,
  },
  custom: {
    divide: byReceipt,
    label: 'Receipt',
    spoken: 'split by receipt',
    inHistory: 'Receipt items',
    between: () => 'Receipt items',
  },
  prorated: {
    divide: byDaysHome,
    label: 'Days home',
    spoken: 'split by days home',
    inHistory: 'By days home',
    between: () => 'By days home',
  },
  shares: {
    divide: byWeights,
    label: 'Custom share',
    spoken: 'split by custom shares',
    inHistory: 'Custom share',
    between: (people) => `Custom share between ${people}`,
  },
  selected: {
    divide: (request) => evenly(request, chosenIds(request)),
    label: 'Some people',
    spoken: 'split between some people',
    inHistory: 'Equally between some',
    between,
  },
};

/** One that only a newer app knows reads as equal. */
const wayOf = (mode: string | null | undefined): SplitWay =>
  SPLIT_MODES[mode as SplitMode] ?? SPLIT_MODES.equal;

export const splitLabel = (mode: string | null | undefined) => wayOf(mode).label;
export const splitSpoken = (mode: SplitMode | null | undefined) => wayOf(mode).spoken;
export const splitBetween = (mode: SplitMode, people: number) => wayOf(mode).between(people);

/** Each member's share in cents by the split mode chosen for an expense. */
export const computeSplitsCents: Divide = (request) => wayOf(request.mode).divide(request);

const activeIds = ({ members }: SplitRequest) =>
  members.filter((member) => !member.left_at).map((member) => member.user_id);
const chosenIds = (request: SplitRequest) =>
  request.selectedIds?.length ? request.selectedIds : activeIds(request);

function evenly(request: SplitRequest, ids: readonly string[]) {
  const once = ids.map(() => 1);
  return covered(request, ids, once, () => equalSplit(request.amountCents, ids));
}

function byReceipt(request: SplitRequest) {
  const { amountCents, items, payerId } = request;
  if (!items) return evenly(request, activeIds(request));
  return receiptSplit(amountCents, itemsToSplitInput(items), chosenIds(request), payerId);
}

function byDaysHome(request: SplitRequest) {
  const { amountCents, presence, periodDays, month } = request;
  const active = activeIds(request);
  const period = periodDays ?? (month ? daysInMonth(month) : USUAL_PERIOD_DAYS);
  const days = new Map(active.map((id) => [id, presence?.get(id) ?? period]));
  if (![...days.values()].some((atHome) => atHome > 0)) return evenly(request, active);
  return covered(request, [...days.keys()], [...days.values()], () => proratedSplit(amountCents, days));
}

function byWeights(request: SplitRequest) {
  const { amountCents, weights = {}, rng } = request;
  const ids = weightedIds(weights);
  if (ids.length === 0 || rng) return weightedSplit(amountCents, weights, activeIds(request), rng);
  const idWeights = ids.map((id) => weights[id] ?? 0);
  return covered(request, ids, idWeights, () => sharesSplit(amountCents, ids, weights));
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
