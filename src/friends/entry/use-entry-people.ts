/*
 * Gathers what an entry form needs to know about the people in one user's ledger. The ledger may
 * first be a remembered one; its rows are put in order and summed into balances, and accounts,
 * invitations and photos are then laid over the friends to make picker rows. Callers have to check
 * loaded before they rely on a balance or conclude that somebody is gone.
 */
import { useMemo } from 'react';
import { reloaded } from '@/core/data/reloaded';
import { useFocusData } from '@/core/data/use-focus-data';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { balancesByFriend, ledgerLines, orderedLines } from '@/money/friend-ledger';
import { pickerSections } from '@/money/friend-picker';
import { capitalised } from '@/money/text';
import { friendPhoto } from '@/ui/people';
import { balanceWords, friendNames, personInitials } from '../ledger/ledger-people';
import { useKnownLedger } from '../ledger/use-known-ledger';
import { useLinkedAccounts } from '../ledger/use-linked-accounts';
import { fetchPendingEmailFriendIds, type PickerPerson } from '../picker';

const NONE: ReadonlySet<string> = new Set();

/** The people in the user's ledger, what stands between them, and how they look in a picker. */
export function useEntryPeople(userId: string) {
  const ledger = useKnownLedger(userId);
  const loaded = ledger.fresh;
  // A failed fetch counts as no invitations, so the picker still works and just lacks the caption
  // for invited people.
  const invited = useFocusData<ReadonlySet<string>>(
    () => fetchPendingEmailFriendIds().catch(() => NONE),
    [userId],
  );
  const { friends, lines, balances } = useMemo(() => {
    // Without data the lists are empty, so the hooks below still run in the same order on every
    // render.
    const { friends: rows, entries } = ledger.data ?? { friends: [], entries: [] };
    const ordered = orderedLines(ledgerLines(entries, rows, userId));
    // The lines are built from all rows, but just the rows this user owns can be chosen.
    const own = rows.filter((friend) => friend.owner_id === userId);
    return { friends: own, lines: ordered, balances: balancesByFriend(ordered) };
  }, [ledger.data, userId]);

  const accounts = useLinkedAccounts(userId, friends);
  const photos = useSignedPhotos(friends.map(({ avatar_path }) => avatar_path));

  // Two friends with exactly the same name get their balance as caption, to tell them apart, if no
  // username, invitation or note comes first.
  const hasNamesake = ({ id, name }: (typeof friends)[number]) =>
    friends.some((other) => other.id !== id && other.name === name);
  const people = friends.map((friend): PickerPerson => {
    const account = accounts.get(friend.linked_user_id ?? '');
    // A friend with a linked account no longer waits, even if the invitation is still listed.
    const waits = !friend.linked_user_id && invited.data?.has(friend.id) === true;
    return {
      id: friend.id,
      name: friend.name,
      caption: account?.username
        ? `@${account.username}`
        : waits
          ? 'Invited · not on Hovi yet'
          : (friend.note ??
            (hasNamesake(friend) ? capitalised(balanceWords(balances.get(friend.id) ?? 0)) : undefined)),
      imageUrl: friendPhoto(friend, account?.avatar_url, photos),
      initials: personInitials(friend.name),
      placeholder: waits,
    };
  });

  return {
    /** There is an answer; until then people and balances are what the phone remembers. */
    loaded,
    error: loaded ? null : ledger.error,
    /** Not even remembered. */
    unknown: ledger.data === null,
    friends,
    /** What they are called, by row. */
    names: useMemo(() => friendNames(friends, accounts), [friends, accounts]),
    people,
    recents: pickerSections(
      friends.map(({ id }) => id),
      lines,
    ).recents,
    /** What the user wrote before, newest first. */
    notes: lines.flatMap(({ mine, entry }) => (mine && entry.note ? [entry.note] : [])),
    /** Whether the ledger has this line. */
    holds: (entryId: string) => lines.some(({ entry }) => entry.id === entryId),
    // Zero can mean settled, nobody chosen or an unknown id, so it doesn't prove that the person
    // exists.
    balanceWith: (friendId: string | null) => (friendId ? (balances.get(friendId) ?? 0) : 0),
    // Resolves once both the ledger and the invitations have been refreshed; save relies on that
    // before it lets the user try again.
    reload: async () => void (await Promise.all([ledger.refresh(), invited.refresh()])),
    /** Waits for somebody who has just been added. */
    reloaded: async () => void (await Promise.all([reloaded(ledger), invited.refresh()])),
  };
}

export type EntryPeople = ReturnType<typeof useEntryPeople>;
