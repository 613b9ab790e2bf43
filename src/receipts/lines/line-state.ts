/** Whose a receipt line is. */
import type { SplitItem } from '@/money/receipt-shares';
import { canSplitByUnit } from './measures';

export type LineState =
  /** Everybody who shares the rest shares it too. */
  | 'shared'
  /** Not part of the expense. */
  | 'deleted'
  | {
      /** The owners, in the order in which they were chosen. */
      assigned: readonly string[];
      /** How many pieces each of them takes; without it they share the line equally. */
      units?: readonly number[];
    };

/** A line as far as its money goes. */
export type MoneyLine = { priceCents: number; state: LineState; quantity: number | null };

export const isDeleted = (state: LineState): boolean => state === 'deleted';

export const assigneesOf = (state: LineState): readonly string[] =>
  typeof state === 'string' ? [] : state.assigned;

export const unitsOf = (state: LineState): readonly number[] | null =>
  typeof state !== 'string' && state.units?.length === state.assigned.length ? state.units : null;

/** The same owners, sharing equally. */
export const wholeLine = (state: LineState): LineState =>
  typeof state === 'string' ? state : { assigned: state.assigned };

/** The state of a line with these owners, each taking so many when that is said. */
export function ownersState(owners: readonly string[], units?: readonly number[] | null): LineState {
  if (!owners.length) return 'shared';
  return units?.length === owners.length ? { assigned: owners, units: [...units] } : { assigned: owners };
}

/** Takes people who have left the table off the lines; a line without owners is everybody's. */
export function linesAtTable<Line extends { state: LineState }>(
  lines: readonly Line[],
  table: readonly string[],
): readonly Line[] {
  const isHere = (owner: string) => table.includes(owner);
  if (lines.every(({ state }) => assigneesOf(state).every(isHere))) return lines;
  return lines.map((line) => {
    const owners = assigneesOf(line.state);
    if (owners.every(isHere)) return line;
    const units = unitsOf(line.state)?.filter((_, index) => isHere(owners[index] ?? ''));
    return { ...line, state: ownersState(owners.filter(isHere), units) };
  });
}

/** The owners' pieces when they make sense for the line's quantity; only then do they count for money. */
export function fittedUnits(state: LineState, quantity: number | null): readonly number[] | null {
  const units = unitsOf(state);
  if (!units || quantity === null || !canSplitByUnit({ quantity, unit: null })) return null;
  const fits = units.every((count) => Number.isInteger(count) && count >= 1) && sum(units) <= quantity;
  return fits ? units : null;
}

/** A tap on a person: their name goes onto the line, or comes off it. */
export function toggleOwner(state: LineState, userId: string): LineState {
  const owners = assigneesOf(state);
  if (!owners.includes(userId)) return { assigned: [...owners, userId] };
  return assignment(pairsOf(state).filter(({ owner }) => owner !== userId));
}

/** Gives a person so many of a line's pieces, as far as the others leave any. */
export function setUnits(state: LineState, userId: string, count: number, quantity: number): LineState {
  if (state === 'deleted') return state;
  const pairs = unitsOf(state) ? pairsOf(state) : [];
  const others = sum(pairs.filter(({ owner }) => owner !== userId).map(({ units }) => units ?? 0));
  const units = Math.max(0, Math.min(Math.floor(count), quantity - others));
  const next = pairs.some(({ owner }) => owner === userId)
    ? pairs.map((pair) => (pair.owner === userId ? { owner: userId, units } : pair))
    : [...pairs, { owner: userId, units }];
  return assignment(next.filter((pair) => pair.units));
}

/** The line as the money rules divide it. */
export const splitItemOf = ({ priceCents, state, quantity }: MoneyLine): SplitItem => ({
  priceCents,
  isPersonal: assigneesOf(state).length > 0,
  personalUserIds: assigneesOf(state),
  ownerUnits: fittedUnits(state, quantity),
  quantity,
});

type Pair = { owner: string; units?: number };

function pairsOf(state: LineState): Pair[] {
  const units = unitsOf(state);
  return assigneesOf(state).map((owner, index) => (units ? { owner, units: units[index] ?? 0 } : { owner }));
}

/** Nobody left on it: the line is shared. */
function assignment(pairs: readonly Pair[]): LineState {
  if (pairs.length === 0) return 'shared';
  const assigned = pairs.map(({ owner }) => owner);
  const units = pairs.flatMap((pair) => pair.units ?? []);
  return units.length === assigned.length ? { assigned, units } : { assigned };
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
