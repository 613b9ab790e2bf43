import { todayStr } from '@/money/dates';
import { amountText, toCents } from '@/money/money';
import { type AmountsState, amountsKeyOf, NO_AMOUNTS } from '@/money/per-person-amounts';
import { randomUuid } from '@/platform/random';
import { ownersState, type ReceiptLine } from '@/receipts';
import { type FriendMethod, friendMethod } from '../engine/friend-split';
import { type HeldRounding, heldRounding } from '../engine/rounding';
import { measureOf, plainLine, savedLines } from '../engine/split-lines';
import { readStoredSplit, type StoredSplit } from '../split-data';
import type { SplitFormPhoto } from './split-photo';

/** The user among the people of a split; everybody else goes by their row in the user's ledger. */
export const ME = 'me';

/** What a split holds while it is being made. */
export type SplitDraft = {
  description: string;
  /** As typed. */
  total: string;
  spentOn: string;
  people: readonly string[];
  /** Friends who have been removed since: they stay in the bill with what they pay. */
  removed: readonly { key: string; name: string; cents: number }[];
  method: FriendMethod;
  /** Who is left out of an equal split. */
  outIds: readonly string[];
  /** Shares per person; whoever is missing has one. */
  weights: Readonly<Record<string, number>>;
  exactState: AmountsState;
  lines: readonly ReceiptLine[];
  /** The lines come from a photo. */
  scannedLines: boolean;
  photo: SplitFormPhoto;
  /** Decides who gets the odd cents. */
  seed: string;
  /** Names the split to the backend, so that it is stored only once. */
  key: string;
};

export const startingPeople = (friendId: string | null): string[] => (friendId ? [ME, friendId] : [ME]);

export const newSplit = (friendId: string | null): SplitDraft => ({
  description: '',
  total: '',
  spentOn: todayStr(),
  people: startingPeople(friendId),
  removed: [],
  method: 'equal',
  outIds: [],
  weights: {},
  exactState: NO_AMOUNTS,
  lines: [],
  scannedLines: false,
  photo: null,
  seed: randomUuid(),
  key: randomUuid(),
});

/** A saved split as the form shows it, and who had its odd cents. */
export function savedSplit(stored: StoredSplit): { start: SplitDraft; held: HeldRounding | null } {
  const { split } = stored;
  const { shares, items, mode, totalCents } = readStoredSplit(stored);
  const keyOf = ({ friendId }: { friendId: string | null }) => friendId ?? ME;
  const isRemoved = ({ friendId }: { friendId: string | null }) =>
    friendId !== null && !stored.friends.some(({ id }) => id === friendId);
  const removed = shares.filter((share) => share.cents > 0 && isRemoved(share));
  const restCents = removed.reduce((rest, { cents }) => rest - cents, totalCents);
  const paying = shares.filter((share) => share.cents > 0 && !isRemoved(share));
  const people = paying.map(keyOf);
  const weights = Object.fromEntries(paying.map((share) => [keyOf(share), share.weight ?? 1]));
  const parts = paying.map((share) => ({ id: keyOf(share), cents: share.cents }));
  return {
    start: {
      ...newSplit(null),
      description: split.description,
      total: amountText(toCents(split.total)),
      spentOn: split.spent_on,
      people,
      removed: removed.map((share) => ({ key: keyOf(share), name: share.name, cents: share.cents })),
      method: friendMethod(mode),
      weights,
      exactState: {
        forKey: amountsKeyOf(restCents, people),
        cents: Object.fromEntries(paying.map((share) => [keyOf(share), share.cents])),
        locked: {},
      },
      lines: savedLines(items).map((item, uid) => ({
        ...plainLine(item.name, item.cents, measureOf(item)),
        uid,
        added: true,
        state: ownersState(item.owners.map(keyOf), item.units),
      })),
      photo: split.photo_path ? { kind: 'saved', path: split.photo_path } : null,
    },
    held:
      mode === 'equal' || mode === 'shares'
        ? heldRounding(restCents, parts, mode === 'shares' ? weights : null)
        : null,
  };
}
