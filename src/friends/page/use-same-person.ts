import { useDismissed } from '@/core/data/use-dismissed';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchMyFriends } from '../ledger/ledger-data';
import { type MaybeSamePerson, maybeSamePeople } from '../ledger/ledger-people';
import { useAccounts } from '../ledger/use-linked-accounts';
import type { PersonOnPage } from './person';

const keyOf = ({ named, shared }: MaybeSamePerson) => `${named.id} ${shared.id}`;

/** Two rows of the viewer's that may be one person, until the viewer has said that they aren't. */
export function useSamePerson({ row }: PersonOnPage, viewerId: string) {
  const { data: friends } = useFocusData(() => fetchMyFriends(viewerId), [viewerId], { beside: true });
  const { keys, dismiss } = useDismissed(`hovi:other-people:v1:${viewerId}`);
  const accountIds = friends?.flatMap((friend) => friend.linked_user_id ?? friend.unlinked_user_id ?? []);
  const accounts = useAccounts(viewerId, accountIds ?? []);
  const question =
    row && friends && keys
      ? maybeSamePeople(row, friends, accounts).find((pair) => !keys.has(keyOf(pair)))
      : undefined;
  return { question: question ?? null, areTwo: (pair: MaybeSamePerson) => dismiss(keyOf(pair)) };
}
