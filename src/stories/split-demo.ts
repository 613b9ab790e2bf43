import { buildSplitReceipt } from '@/expense-detail';
import { personName } from '@/first-run/demo';
import type { FaceKey } from '@/first-run/story-kit';
import { heroLabel } from '@/friends';
import { type FriendSplitDetail, splitLedgerEffect } from '@/money/friend-split';
import { METHOD_LABELS, splitSummary } from '@/money/split-words';
import { type FriendSplitInput, friendSplit, plainLine } from '@/splits';
import { ledgerChipText, ledgerCounts } from '@/ui/headers/hero-chip-text';

// The dinner on which bills with friends are explained. Who pays what is never written down here: the app's own
// rules work it out, so the introduction shows what the app would.

export { personName };

export const SPLIT_TITLE = 'Dinner at Kiraku';
const SPLIT_SHOP = 'Kiraku';
export const SPLIT_CURRENCY = 'AUD';
export const SPLIT_TOTAL_CENTS = 8640;
const SPLIT_PAYER: FaceKey = 'you';

const SPLIT_ID = 'sample-split';
const SPLIT_DAY = '2026-10-12';

/** The user, as the engine that splits the bill knows them. */
const ME = 'me';
/** The engine's ids; all but the user's are also the keys of the stories. */
const TABLE = [ME, 'tavi', 'kelu'] as const;
type TableId = (typeof TABLE)[number];

type SplitLine = {
  name: string;
  cents: number;
  /** Nobody: the whole table shares it. */
  owners: readonly TableId[];
};

export const LINES: readonly SplitLine[] = [
  { name: 'Chicken katsu', cents: 2600, owners: [ME] },
  { name: 'Ramen', cents: 2200, owners: ['tavi'] },
  { name: 'Sake', cents: 2400, owners: ['kelu'] },
  { name: 'Gyoza to share', cents: 1440, owners: [] },
];

const personOf = (id: string) => (id === ME ? 'you' : id) as FaceKey;
export const SPLIT_PEOPLE: readonly FaceKey[] = TABLE.map(personOf);

export const EQUAL_LABEL = splitSummary({
  method: 'equal',
  isTrip: false,
  everyoneIn: true,
  people: TABLE.length,
});
export const PHOTO_LINE = `${SPLIT_SHOP} · ${LINES.length} items · today`;
export const METHOD_WORDS = (['equal', 'shares', 'amounts', 'items'] as const).map(
  (method) => METHOD_LABELS[method],
);

export const lineFaces = ({ owners }: SplitLine): FaceKey[] => (owners.length ? owners : TABLE).map(personOf);
export const lineWho = ({ owners }: SplitLine): string =>
  owners.length === 1 ? personName(personOf(owners[0]!)) : 'Shared';
export const handleOf = (key: FaceKey) => `@${key}`;

const splitBy = (method: 'equal' | 'items', lines: FriendSplitInput['lines']) =>
  friendSplit({
    method,
    totalCents: SPLIT_TOTAL_CENTS,
    table: [...TABLE],
    meKey: ME,
    seed: SPLIT_ID,
    outIds: [],
    weights: {},
    amounts: {},
    lines,
  });

const equalSplit = () => splitBy('equal', []);
const itemsSplit = () =>
  splitBy(
    'items',
    LINES.map(({ name, cents, owners }, index) => ({
      ...plainLine(name, cents),
      uid: index + 1,
      state: owners.length ? { assigned: [...owners] } : 'shared',
    })),
  );

type Parts = Partial<Record<FaceKey, number>>;
const partsOf = ({ cents }: ReturnType<typeof friendSplit>): Parts =>
  Object.fromEntries(TABLE.map((id) => [personOf(id), cents?.get(id) ?? 0]));

/** What each person pays, in cents. */
export const equalParts = () => partsOf(equalSplit());
export const itemParts = () => partsOf(itemsSplit());

const savedSplit = () => itemsSplit().save!;
const friendOf = (id: string) => (id === ME ? null : id);

/** The dinner as the app reads it back once it is saved. */
function splitReading(): Pick<FriendSplitDetail, 'totalCents' | 'mode' | 'shares' | 'items'> {
  const { mode, shares, items } = savedSplit();
  const ownerOf = (id: string) => ({
    friendId: friendOf(id),
    userId: null,
    name: personName(personOf(id)),
  });
  return {
    totalCents: SPLIT_TOTAL_CENTS,
    mode,
    shares: shares.map(({ key, cents }) => ({
      ...ownerOf(key),
      avatarUrl: null,
      cents,
      paid: personOf(key) === SPLIT_PAYER,
      weight: null,
    })),
    items: items.map(({ name, cents, owners }) => ({
      name,
      cents,
      owners: owners.map(ownerOf),
      units: null,
      quantity: null,
      unitPrice: null,
      unit: null,
    })),
  };
}

export const splitReceipt = () =>
  buildSplitReceipt({ id: SPLIT_ID, description: SPLIT_TITLE, spent_on: SPLIT_DAY }, splitReading());

/** What the dinner adds to each friend's ledger. */
export function owedToYou(): { who: FaceKey; cents: number }[] {
  const { shares } = savedSplit();
  const effect = splitLedgerEffect(
    shares.map(({ key }) => friendOf(key)),
    shares.map(({ cents }) => cents),
  );
  return [...effect].map(([id, cents]) => ({ who: personOf(id), cents }));
}

/** The head of the user's ledger after the dinner. */
export function ledgerHero() {
  const owed = owedToYou().map(({ cents }) => cents);
  const netCents = owed.reduce((sum, cents) => sum + cents, 0);
  const { oweYou, youOwe } = ledgerCounts(owed);
  return { netCents, label: heroLabel(netCents), chip: ledgerChipText(oweYou, youOwe) };
}
