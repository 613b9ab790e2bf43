/*
 * Supplies the person picker with friends from the ledger and accounts found by search, and
 * handles adding somebody new. Adding creates the friend row first and waits for the ledger to
 * reload before the id is handed on. That order matters, because the entry form looks the id up
 * among the loaded people and treats a missing one as removed.
 */
import { useState } from 'react';
import { worded } from '@/core/error-words';
import { friendAddErrorMessage } from '@/core/invitations/friend-codes';
import { useProfileSearch } from '@/core/people/use-profile-search';
import { addFriendByAccount, createFriend } from '../ledger/ledger-friends';
import {
  type FoundPerson,
  foundPerson,
  inviteToLedgerByEmail,
  ledgerEmailInviteErrorMessage,
  PersonPicker,
} from '../picker';
import type { EntryPeople } from './use-entry-people';

type WhoStepProps = {
  userId: string;
  people: EntryPeople;
  selected: string | null;
  onSelect: (friendId: string) => void;
  onNext: () => void;
};

/** Chooses whom the entry is with: somebody known, an account, or somebody new. */
export function WhoStep({ userId, people, selected, onSelect, onNext }: WhoStepProps) {
  const [query, setQuery] = useState('');
  const [failure, setFailure] = useState<string | null>(null);
  const [adding, setAdding] = useState(false);
  const search = useProfileSearch(query);
  // Accounts already linked to a friend are left out of the search results, as is the user, so
  // nobody is offered twice. Friends without an account add an empty value here, which matches no
  // hit.
  const linked = new Set(people.friends.map(({ linked_user_id }) => linked_user_id));
  const found = (search.hits ?? []).filter(({ id }) => id !== userId && !linked.has(id)).map(foundPerson);

  // Typing again takes away the message of the last failed attempt.
  function type(text: string): void {
    setQuery(text);
    setFailure(null);
  }

  async function pickFound({ id, name, username }: FoundPerson): Promise<void> {
    // Ignores further picks while one is being added, so a second tap doesn't start a second
    // request.
    if (adding) return;
    setAdding(true);
    setFailure(null);
    try {
      const { friend_id } = await addFriendByAccount({ userId: id, name, username });
      await people.reloaded();
      // Reached on success alone; after a failure the query stays, and the same person can be
      // picked again.
      setQuery('');
      onSelect(friend_id);
      onNext();
    } catch (error) {
      setFailure(friendAddErrorMessage(error));
    } finally {
      setAdding(false);
    }
  }

  // Returns the id of the friend row either way: without an email a plain row is created, with one
  // an invitation is sent. Errors are not caught here but passed on to the picker.
  async function addNew({ name, email }: { name: string; email: string }): Promise<string> {
    if (!email) {
      const { id } = await createFriend({ ownerId: userId, name });
      await people.reloaded();
      return id;
    }
    const invite = await worded(inviteToLedgerByEmail({ name, email }), ledgerEmailInviteErrorMessage);
    await people.reloaded();
    return invite.friend_id;
  }

  return (
    <PersonPicker
      people={people.people}
      recents={people.recents}
      selected={selected ? [selected] : []}
      maxSelect={1}
      onToggle={onSelect}
      onNext={onNext}
      query={query}
      onQuery={type}
      found={found}
      onPickFound={(account) => void pickFound(account)}
      searching={search.searching || adding}
      notice={failure ?? (search.failed ? 'Search isn’t working right now. Try again in a moment.' : null)}
      emailRequired={false}
      onAddNew={addNew}
      emptyHint={people.loaded ? 'Search for someone on Hovi, or add someone new.' : undefined}
    />
  );
}
