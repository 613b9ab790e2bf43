/** Guesses the category of an expense from the shop, from what was bought, or from a few words about it. */
import { categoriesFor } from '@/money/categories';
import { MONTHS } from '@/money/month-names';
import { isMisread } from '../reading/merchant';
import { TIP } from '../reading/row-words';
import {
  BILL_WORDS,
  ITEM_WORDS,
  SHOP_WORDS,
  type ShopKind,
  STORE_KEYS,
  TEXT_PHRASES,
  type Vocabulary,
} from './vocabulary';

type CategoryOfKind = Readonly<Partial<Record<ShopKind, string>>>;

/** A kind without a category still speaks against the others. */
const HOUSE_CATEGORY_OF_KIND: CategoryOfKind = {
  grocery: 'groceries',
  liquor: 'groceries',
  meal: 'eating_out',
  hardware: 'household',
  homewares: 'household',
  electronics: 'household',
  chemist: 'household',
  pet: 'household',
  utility: 'bills',
  telco: 'internet',
  rent: 'rent',
};
const TRIP_CATEGORY_OF_KIND: CategoryOfKind = {
  grocery: 'food',
  liquor: 'food',
  meal: 'food',
  fuel: 'fuel',
  hardware: 'shopping',
  homewares: 'shopping',
  electronics: 'shopping',
  chemist: 'shopping',
  clothing: 'shopping',
  pet: 'shopping',
  auto: 'shopping',
  transport: 'transport',
  stay: 'accommodation',
  outing: 'activities',
};

const NO_CATEGORY = '';

/** When a bill is for, and what joins two of them. */
const BESIDE_BILLS = new RegExp(
  `^(?:\\d+|q\\d|monthly|quarterly|and|for|${MONTHS.flatMap((month) => [month, month.slice(0, 3)]).join('|')})$`,
  'i',
);

type Item = { name: string; voided?: boolean };
type Purchase = {
  merchant?: string | null;
  items?: readonly Item[];
  text?: string | null;
  /** The bill names a table, as only restaurants do. */
  atTable?: boolean;
};

/** What guests give, as against a courier's tip. */
const isGuestsTip = (name: string) => /^(?:tip|gratuit)/i.test(name) && TIP.test(name);

/** A category of the group type; null: no guess. */
export function guessCategory(
  { merchant, items = [], text, atTable }: Purchase,
  groupType?: string | null,
): string | null {
  const table = groupType === 'trip' ? TRIP_CATEGORY_OF_KIND : HOUSE_CATEGORY_OF_KIND;
  const categoryOf = (kind: ShopKind) => table[kind] ?? NO_CATEGORY;
  const kinds = shopKinds(merchant);
  const [kind] = kinds ?? [];
  const wasServed = atTable || items.some(({ name, voided }) => !voided && isGuestsTip(name.trim()));
  const guess =
    kinds && kind
      ? ((kinds.length > 1 ? itemsVote(items, kinds, categoryOf) : null) ?? categoryOf(kind))
      : wasServed
        ? categoryOf('meal')
        : (itemsVote(items, null, categoryOf) ?? textGuess(text, categoryOf));
  return categoriesFor(groupType).find(({ key }) => key === guess)?.key ?? null;
}

/** The same for what somebody has typed, which may be a shop, say what it was for, or name what was bought. */
export const guessTyped = (text: string, groupType?: string | null): string | null =>
  guessCategory({ merchant: text, text }, groupType) ??
  (endsInItem(text) ? guessCategory({ items: [{ name: text }] }, groupType) : null);

/** What a name is about stands last: a bread knife is no bread. */
const endsInItem = (text: string): boolean =>
  ITEM_WORDS.some(({ word }) => ` ${norm(text)}`.endsWith(` ${word}`));

/** The categories that a reader may choose from. */
export const categoryKeysToAsk = (groupType?: string | null): string[] =>
  categoriesFor(groupType)
    .map(({ key }) => key as string)
    .filter((key) => key !== 'other');

/** A reader's choice, when the group type has it. */
export const askedCategory = (category: string | null | undefined, groupType?: string | null) =>
  categoryKeysToAsk(groupType).find((key) => key === category) ?? null;

/** A 0 or 1 between letters is a misread letter. */
const norm = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, ' ')
    .trim()
    .replace(/(?<=[a-z])[01](?=[a-z])/g, (digit) => (digit === '0' ? 'o' : 'l'));

const hasPhrase = (text: string, phrase: string): boolean => ` ${text} `.includes(` ${phrase} `);

const findIn = (vocabulary: Vocabulary, text: string) =>
  vocabulary.find(({ word }) => hasPhrase(text, word))?.kinds;

/** "Water" and "Gas June" are bills, but "Sparkling water" and "Gas for the bbq" are not. */
function billKinds(text: string): readonly ShopKind[] {
  const words = text.split(' ').filter((word) => !BESIDE_BILLS.test(word));
  const kinds = words.map((word) => BILL_WORDS.find((bill) => bill.word === word)?.kinds);
  return kinds.every((kind) => kind !== undefined) ? kinds.flat() : [];
}

function shopKinds(merchant: string | null | undefined): readonly ShopKind[] | null {
  const name = norm(merchant);
  if (!name) return null;
  return findIn(STORE_KEYS, name) ?? misreadShop(name) ?? findIn(SHOP_WORDS, name) ?? null;
}

function misreadShop(name: string): readonly ShopKind[] | undefined {
  for (const word of name.split(' ')) {
    const found = STORE_KEYS.find((shop) => isMisread(word, shop.word));
    if (found) return found.kinds;
  }
  return undefined;
}

/** Every item has one vote, which it divides among the categories that its name speaks for. */
function itemsVote(
  items: readonly Item[],
  allowed: readonly ShopKind[] | null,
  categoryOf: (kind: ShopKind) => string,
): string | null {
  const counted = items.filter(({ name, voided }) => !voided && name.trim());
  const votes = new Map<string, number>();
  for (const { name } of counted) {
    const text = norm(name);
    const kinds = ITEM_WORDS.filter(({ word }) => hasPhrase(text, word)).flatMap((entry) => entry.kinds);
    const categories = new Set(kinds.filter((kind) => allowed?.includes(kind) ?? true).map(categoryOf));
    for (const category of categories) {
      votes.set(category, (votes.get(category) ?? 0) + 1 / categories.size);
    }
  }
  const [leader, second] = [...votes].sort(([, a], [, b]) => b - a);
  if (!leader || leader[0] === NO_CATEGORY || (second && second[1] >= leader[1])) return null;
  return leader[1] >= Math.min(2, counted.length) ? leader[0] : null;
}

/** The one category that all phrases of a text speak for; " · " joins what says something by itself. */
function textGuess(text: string | null | undefined, categoryOf: (kind: ShopKind) => string): string | null {
  let rest = norm(text).replace(/ bills\b/g, ' bill');
  const sayings = (text ?? '').split(' · ').map(norm);
  const categories = new Set(sayings.flatMap(billKinds).map(categoryOf));
  for (const { word, kinds } of TEXT_PHRASES) {
    if (!hasPhrase(rest, word)) continue;
    for (const kind of kinds) categories.add(categoryOf(kind));
    // Shorter phrases within this one say something else: "rent" in "rent a car".
    rest = ` ${rest} `.split(` ${word} `).join(' | ').trim();
  }
  const [category] = categories;
  return categories.size === 1 && category ? category : null;
}
