/** The split by exact amounts: whoever is typed in, dragged or locked stays, the others share what is left. */
import { rebalanceShares } from './amount-table';
import { toCents } from './money';
import type { DealCents } from './rounding';

export type AmountsState = {
  /** The total and the people that the amounts are for; they count for no others. */
  forKey: string;
  cents: Record<string, number>;
  locked: Record<string, boolean>;
};

/** The amount that is being typed, before it counts. */
export type TypedAmount = { key: string; text: string };

export type AmountsView = {
  key: string;
  equalStart: number[];
  /** In the order of the table, like the locks. */
  cents: number[];
  locked: boolean[];
  /** Who is being typed in; -1 when nobody. */
  typingIndex: number;
};

export const NO_AMOUNTS: AmountsState = { forKey: '', cents: {}, locked: {} };

export const amountsKeyOf = (totalCents: number, ids: readonly string[]) =>
  `${totalCents}|${[...ids].sort().join(',')}`;

export const amountsState = (
  forKey: string,
  ids: readonly string[],
  cents: readonly number[],
  locked: readonly boolean[],
): AmountsState => ({
  forKey,
  cents: Object.fromEntries(ids.map((id, index) => [id, cents[index] ?? 0])),
  locked: Object.fromEntries(ids.map((id, index) => [id, locked[index] ?? false])),
});

/**
 * Amounts stay with their people for as long as the total of the bill does. Who shares it and what of it is theirs to
 * share may change meanwhile: then the amounts go on under the new key, and what that leaves is to be assigned.
 */
export const amountsAmong = (state: AmountsState, billCents: number, forKey: string): AmountsState =>
  state.forKey.startsWith(`${billCents}|`) ? { ...state, forKey } : state;

/** The amounts of a stored bill after its total was corrected: whoever had nothing keeps nothing. */
export function amountsInProportion(
  state: AmountsState,
  table: readonly string[],
  totalCents: number,
  ties: DealCents,
): AmountsState {
  const forKey = amountsKeyOf(totalCents, table);
  const weights = table.map((id) => state.cents[id]);
  if (state.forKey === forKey || weights.includes(undefined) || !weights.some(Boolean)) return state;
  return amountsState(forKey, table, ties(Math.max(totalCents, 0), table, weights as number[]), []);
}

/** Cents of a typed text: "$12.50" is 1250, and what is no number is 0. */
export function typedCents(text: string): number {
  const amount = Number(text.replace(/[^\d.]/g, ''));
  return Number.isFinite(amount) ? toCents(amount) : 0;
}

export function amountsView(
  state: AmountsState,
  table: readonly string[],
  totalCents: number,
  typing: TypedAmount | null,
  ties: DealCents,
): AmountsView {
  const key = amountsKeyOf(totalCents, table);
  const equalStart = ties(
    Math.max(totalCents, 0),
    table,
    table.map(() => 1),
  );
  const holds = state.forKey === key;
  const cents = holds ? table.map((id) => state.cents[id] ?? 0) : equalStart;
  const locked = table.map((id) => holds && state.locked[id] === true);

  const typingIndex = typing ? table.indexOf(typing.key) : -1;
  if (!typing || typingIndex < 0) return { key, equalStart, cents, locked, typingIndex };
  return {
    key,
    equalStart,
    cents: rebalanceAmounts(table, cents, typingIndex, typedCents(typing.text), locked, totalCents, ties),
    locked: locked.map((lock, index) => lock || index === typingIndex),
    typingIndex,
  };
}

/** Gives one person another amount; those who are not locked share the rest as they did before. */
export const rebalanceAmounts = (
  table: readonly string[],
  cents: readonly number[],
  index: number,
  value: number,
  locked: readonly boolean[],
  totalCents: number,
  ties: DealCents,
): number[] =>
  rebalanceShares(cents, index, value, locked, totalCents, (rest, weights, rows) =>
    ties(
      rest,
      rows.map((row) => table[row]!),
      weights,
    ),
  );

type AmountsSplit = { leftCents: number; ready: boolean; splits: Map<string, number> };

/** Whether the amounts come to the total, and what each person pays who pays at all. */
export function amountsSplit(
  totalCents: number,
  ids: readonly string[],
  cents: Readonly<Record<string, number>>,
): AmountsSplit {
  const splits = new Map(ids.map((id) => [id, cents[id] ?? 0] as const).filter(([, own]) => own > 0));
  const leftCents = [...splits.values()].reduce((left, own) => left - own, totalCents);
  return { leftCents, ready: totalCents > 0 && splits.size > 0 && leftCents === 0, splits };
}
