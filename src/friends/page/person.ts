import type { PublicProfile } from '@/core/people/profiles';
import { type Named, shortNames } from '@/money/person-labels';
import type { LedgerFriendRecord } from '@/money/records';

/** Somebody's page as the viewer sees it: kept by name, sharing a ledger, or an account without one. */
export type PersonOnPage = {
  row: LedgerFriendRecord | null;
  profile: PublicProfile | null;
  name: string;
  first: string;
  /** The viewer's own name for them, where it is another one. */
  savedAs: string | null;
  accountId: string | null;
  /** Both sides see the ledger. */
  linked: boolean;
  /** The viewer has blocked them: only whoever blocks somebody is told of it. */
  blocked: boolean;
  isSelf: boolean;
};

/** `friends` are the people in the viewer's ledger, from whom `first` tells the person apart. */
export function personOnPage(
  row: LedgerFriendRecord | null,
  profile: PublicProfile | null,
  friends: readonly Named[],
): PersonOnPage {
  const ownName = profile?.name?.trim();
  const rowName = row?.name.trim();
  const name = ownName || rowName || 'Someone';
  const here = { id: row?.id ?? '', name, username: profile?.username };
  const others = friends.filter(({ id }) => id !== here.id);
  return {
    row,
    profile,
    name,
    first: shortNames([here, ...others]).get(here.id)!,
    savedAs: (ownName && rowName && rowName !== ownName && rowName) || null,
    accountId: row?.linked_user_id ?? profile?.id ?? null,
    linked: Boolean(row?.linked_user_id),
    blocked: profile?.relationship === 'blocked',
    isSelf: profile?.relationship === 'self',
  };
}
