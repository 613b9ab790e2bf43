/** Who pays the cents that do not divide evenly, and how a screen says so. */
import { isMe, type NameOf } from './person-labels';
import { hashOf, seededRandom } from './seeded-random';
import { splitIds, spreadSplit } from './split';
import { namesLine } from './split-words';

export type Part = { id: string; cents: number };

/** The people who pay more than their exact share rounded down, and by how much. */
export type Cover = Part[];

/** The same people always come in the same order for one seed, whatever the order in which they are given. */
export function roundingOrder(seed: string, ids: readonly string[]): string[] {
  const order = [...new Set(ids)].sort();
  const random = seededRandom(hashOf(`${seed}|${order.join(',')}`));
  for (let last = order.length - 1; last > 0; last -= 1) {
    const other = Math.floor(random.next() * (last + 1));
    [order[last], order[other]] = [order[other]!, order[last]!];
  }
  return order;
}

/** Divides cents by weights; what is left over goes round in the seed's order. */
export type DealCents = (total: number, ids: readonly string[], weights: readonly number[]) => number[];

export const amountsTies =
  (seed: string): DealCents =>
  (total, ids, weights) => {
    const order = roundingOrder(
      seed,
      ids.filter((_, index) => (weights[index] ?? 0) > 0),
    );
    if (order.length === 0) return splitIds(total, ids, weights);
    const parts = spreadSplit(total, ids, weights, order);
    return ids.map((id) => parts.get(id) ?? 0);
  };

/** Null when rounding does not explain the parts. */
export function roundingCover(
  total: number,
  parts: readonly Part[],
  weights?: Readonly<Record<string, number | undefined>> | null,
): Cover | null {
  const weightOf = ({ id }: Part) => (weights ? (weights[id] ?? 0) : 1);
  const sum = parts.reduce((all, part) => all + weightOf(part), 0);
  const extras = parts.map((part) => ({
    id: part.id,
    cents: part.cents - Math.floor((total * weightOf(part)) / sum),
  }));
  const explains =
    parts.length > 1 &&
    total > 0 &&
    parts.every((part) => weightOf(part) > 0) &&
    parts.reduce((all, { cents }) => all + cents, 0) === total &&
    extras.every(({ cents }) => cents >= 0);
  const cover = extras.filter(({ cents }) => cents > 0);
  return explains && cover.length ? cover : null;
}

export const roundingOf = (cover: Cover | null | undefined, userId: string): number =>
  cover?.find(({ id }) => id === userId)?.cents ?? 0;

export const centsWord = (cents: number) => `${cents}¢`;

/** "You cover the 1¢ rounding"; null when nobody covers any. `people` is how many share the expense. */
export function roundingLine(
  cover: Cover,
  viewer: string | null | undefined,
  nameOf: NameOf,
  people = cover.length,
): string | null {
  const isViewer = ({ id }: Part) => isMe(id, viewer);
  const entries = [...cover.filter(isViewer), ...cover.filter((part) => !isViewer(part))].filter(
    ({ cents }) => cents > 0,
  );
  const names = (parts: Part[], you: string) =>
    namesLine(parts.map((part) => (isViewer(part) ? you : nameOf(part.id))));
  const [first] = entries;
  if (!first) return null;

  const cents = centsWord(first.cents);
  if (entries.length === 1) {
    return isViewer(first)
      ? `You cover the ${cents} rounding`
      : `${nameOf(first.id)} covers the ${cents} rounding`;
  }
  if (entries.every((part) => part.cents === first.cents)) {
    if (entries.length < 4) return `${names(entries, 'You')} cover ${cents} each`;
    return entries.length >= people
      ? `Everyone covers ${cents}`
      : `${entries.length} people cover ${cents} each`;
  }

  const most = Math.max(...entries.map((part) => part.cents));
  const top = entries.filter((part) => part.cents === most);
  const rest = entries.filter((part) => part.cents !== most);
  const less = rest[0]!.cents;
  if (top.length > 3 || rest.some((part) => part.cents !== less)) {
    const sum = entries.reduce((all, part) => all + part.cents, 0);
    return `Rounding: ${centsWord(sum)} over ${entries.length} people`;
  }
  const others =
    entries.length >= people ? 'others' : rest.length <= 2 ? names(rest, 'you') : `${rest.length} others`;
  return `Rounding: ${names(top, 'you')} ${centsWord(most)}, ${others} ${centsWord(less)}`;
}
