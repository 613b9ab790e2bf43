import { toDollars } from './money';

/**
 * Dividing an amount among people in whole cents. Everyone first gets the whole cents below their exact share; the
 * cents left over go one each to chosen people, so that the parts add up exactly. The divisions differ only in who
 * is chosen when the exact shares do not decide it.
 */

/** The largest weight that one person can have in a split by shares. */
export const MAX_SPLIT_WEIGHT = 10;

/** Fractions of a cent closer than this are the same fraction, told apart only by floating point. */
const SAME_FRACTION = 1e-9;

/** Ties go to the smallest draw of `rng`, or without one to whoever is listed first. */
export function allocate(amount: number, weights: readonly number[], rng?: () => number): number[] {
  const ranks = weights.map((_, index) => (rng ? rng() : index));
  return deal(amount, weights, ranks).map((person) => person.cents);
}

/**
 * Ties go round along `order`, starting at `cursor`; people outside `order` come last. The cursor handed back points
 * past the last one who got an odd cent, so that the next division favours somebody else.
 */
export function handOut(
  amount: number,
  ids: readonly string[],
  weights: readonly number[],
  order: readonly string[],
  cursor: number,
): { parts: number[]; cursor: number } {
  const size = Math.max(order.length, 1);
  const ranks = ids.map((id) => {
    const position = order.indexOf(id);
    return position < 0 ? size : remainder(position - cursor, size);
  });
  const people = deal(amount, weights, ranks);
  const last = Math.max(
    -1,
    ...people.filter((person) => person.extra && person.rank < size).map(({ rank }) => rank),
  );
  return {
    parts: people.map((person) => person.cents),
    cursor: last < 0 ? cursor : (cursor + last + 1) % size,
  };
}

/**
 * The division that needs nobody's choice: amount, people and weights alone decide who gets the odd cents, so every
 * phone comes to the same cents, and other amounts favour other people.
 */
export function splitIds(amount: number, ids: readonly string[], weights: readonly number[]): number[] {
  const order = turnOrder(ids);
  return handOut(amount, ids, weights, order, turnStart(amount, order)).parts;
}

export function equalSplit(amount: number, ids: readonly string[], rng?: () => number): Map<string, number> {
  const weights = ids.map(() => 1);
  return byId(ids, rng ? allocate(amount, weights, rng) : splitIds(amount, ids, weights));
}

/** An id without a weight counts 1; when nobody has any weight, all share equally. */
export function sharesSplit(
  amount: number,
  ids: readonly string[],
  weightsById: WeightsById,
  rng?: () => number,
): Map<string, number> {
  const weights = ids.map((id) => Math.max(0, weightsById[id] ?? 1));
  if (sum(weights) === 0) return equalSplit(amount, ids, rng);
  return byId(ids, rng ? allocate(amount, weights, rng) : splitIds(amount, ids, weights));
}

/** Divides among those who have a weight; when nobody has one, equally among `fallbackIds`. */
export function weightedSplit(
  amount: number,
  weightsById: WeightsById,
  fallbackIds: readonly string[],
  rng?: () => number,
): Map<string, number> {
  const ids = weightedIds(weightsById);
  return ids.length > 0 ? sharesSplit(amount, ids, weightsById, rng) : equalSplit(amount, fallbackIds, rng);
}

/** Divides by each one's days at home. */
export function proratedSplit(amount: number, days: ReadonlyMap<string, number>): Map<string, number> {
  const ids = [...days.keys()];
  return byId(ids, splitIds(amount, ids, [...days.values()]));
}

/**
 * Deals the odd cents along `roundingOrder`, however large anybody's fraction is, and over again when it is shorter
 * than the cents are many.
 */
export function spreadSplit(
  amount: number,
  ids: readonly string[],
  weights: readonly number[],
  roundingOrder: readonly string[],
): Map<string, number> {
  const weightOf = new Map<string, number>();
  ids.forEach((id, index) => {
    if (!weightOf.has(id)) weightOf.set(id, weights[index] ?? 0);
  });
  const eligible = [...new Set(roundingOrder)].filter((id) => (weightOf.get(id) ?? 0) > 0);
  const total = sum(weights.map((weight) => Math.max(0, weight)));
  if (total <= 0 || eligible.length === 0) return byId(ids, splitIds(amount, ids, weights));

  const sign = amount < 0 ? -1 : 1;
  const size = Math.abs(Math.round(amount));
  const shares = byId(
    ids,
    weights.map((weight) => Math.floor((size * Math.max(0, weight)) / total)),
  );
  const left = size - sum([...shares.values()]);
  eligible.forEach((id, place) => {
    const extra = Math.max(0, Math.ceil((left - place) / eligible.length));
    shares.set(id, (shares.get(id) ?? 0) + extra);
  });
  for (const [id, cents] of shares) shares.set(id, sign * cents + 0);
  return shares;
}

export type WeightsById = Readonly<Record<string, number | null | undefined>>;

/** The people with a weight, in the order in which they were entered. */
export function weightedIds(weightsById: WeightsById): string[] {
  return Object.keys(weightsById).filter((id) => (weightsById[id] ?? 0) > 0);
}

/** The order in which people take turns at odd cents. */
export function turnOrder(ids: Iterable<string>): string[] {
  return [...new Set(ids)].sort();
}

/** Where the turns begin: one person further for every cent more. */
export function turnStart(amount: number, order: readonly string[]): number {
  return order.length === 0 ? 0 : remainder(Math.round(amount), order.length);
}

function deal(amount: number, weights: readonly number[], ranks: readonly number[]) {
  const total = sum(weights);
  const people = weights.map((weight, index) => {
    const exact = total > 0 ? (amount * weight) / total : 0;
    // Adding zero turns the -0 of a negative amount times no weight into a plain 0.
    const cents = Math.floor(exact) + 0;
    return { cents, fraction: exact - cents, rank: ranks[index] ?? index, index, extra: false };
  });
  if (total <= 0) return people;

  const left = amount - sum(people.map((person) => person.cents));
  const order = [...people].sort((a, b) => {
    const difference = b.fraction - a.fraction;
    return Math.abs(difference) > SAME_FRACTION ? difference : a.rank - b.rank || a.index - b.index;
  });
  for (const person of order.slice(0, Math.max(0, left))) {
    person.cents += 1;
    person.extra = true;
  }
  return people;
}

function byId(ids: readonly string[], cents: readonly number[]): Map<string, number> {
  return new Map(ids.map((id, index) => [id, cents[index] ?? 0]));
}

function remainder(value: number, size: number): number {
  return ((value % size) + size) % size;
}

function sum(values: readonly number[]): number {
  return values.reduce((total, value) => total + value, 0);
}

/** Shares as the backend takes them: in currency units, and without those of nothing. */
export const shareRows = (splits: ReadonlyMap<string, number>) =>
  [...splits]
    .filter(([, cents]) => cents !== 0)
    .map(([user_id, cents]) => ({ user_id, amount: toDollars(cents) }));
