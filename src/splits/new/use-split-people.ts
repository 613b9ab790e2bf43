import { useMemo } from 'react';
import { reloaded } from '@/core/data/reloaded';
import { useFocusData } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { housemateName } from '@/core/groups/people';
import type { ProfileCard } from '@/core/people/profiles';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import type { GroupMemberRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { friendNames, useKnownLedger, useLinkedAccounts } from '@/friends';
import { fetchPendingEmailFriendIds } from '@/friends/picker';
import { firstNameOr, fullNames } from '@/money/person-labels';
import type { LedgerFriendRecord } from '@/money/records';
import { friendPhoto, namedFaces, type PersonFace, personPhoto } from '@/ui/people';
import { ME, type SplitDraft } from './split-draft';

const HOUSEMATE = 'housemate:';

export type SplitPeople = ReturnType<typeof useSplitPeople>;

/**
 * Everybody with whom the user can split a bill, and how they look. `inBill` are in one that is changed, `removed` are too
 * but no longer in the ledger.
 */
export function useSplitPeople(inBill: readonly string[], removed: SplitDraft['removed']) {
  const { session, profile } = useSession();
  const me = session?.user.id ?? null;
  const ledger = useKnownLedger(me);
  const pending = useFocusData<ReadonlySet<string>>(fetchPendingEmailFriendIds, [me]);
  const invited = pending.data ?? NOBODY;

  const friends = useMemo(
    () => (ledger.data?.friends ?? []).filter(({ owner_id }) => owner_id === me),
    [ledger.data, me],
  );
  const accounts = useLinkedAccounts(me, friends);
  const names = useMemo(() => friendNames(friends, accounts), [friends, accounts]);
  const signed = useSignedPhotos(friends.map(({ avatar_path }) => avatar_path));
  const members = useActiveMembers();

  const faces = useMemo(() => {
    const offered = friends.filter(
      ({ id, linked_user_id }) => linked_user_id || invited.has(id) || inBill.includes(id),
    );
    const known = new Set(offered.map(({ linked_user_id }) => linked_user_id));
    const housemates = members.filter(
      ({ user_id, profile: account }) => user_id !== me && !known.has(user_id) && !isPlaceholder(account),
    );
    const others = [
      ...offered.map((friend) => ({
        id: friend.id,
        name: friend.name,
        username: accounts.get(friend.linked_user_id ?? '')?.username,
        imageUrl: photoOf(friend, members, accounts, signed),
      })),
      ...housemates.map((member) => ({
        id: HOUSEMATE + member.user_id,
        name: housemateName(member),
        imageUrl: memberPhoto(member),
      })),
    ];
    const fullNameOf = fullNames(others);
    return namedFaces([
      { id: ME, name: profile?.name || 'You', imageUrl: profile?.avatar_url ?? null, you: true },
      ...others.map(({ id, imageUrl }) => ({ id, name: fullNameOf.get(id)!, imageUrl, you: false })),
    ]).map((face) => ({ ...face, placeholder: invited.has(face.id) && !isLinked(friends, face.id) }));
  }, [friends, invited, inBill, members, me, profile, accounts, signed]);

  const loaded = ledger.fresh && pending.data !== null;
  const nameOf = (key: string) =>
    friends.find(({ id }) => id === key)?.name ?? removed.find((friend) => friend.key === key)?.name;
  return {
    me,
    faces,
    friends,
    invited,
    accounts,
    members,
    ledger: ledger.data,
    /** The faces are those that stay; until then they are whom the phone remembers. */
    loaded,
    failed: !loaded && (ledger.error ?? pending.error) !== null,
    /** Not even remembered. */
    unknown: ledger.data === null,
    /** The people in the order in which they show. */
    tableOf: (people: readonly string[]) => faces.map(({ id }) => id).filter((id) => people.includes(id)),
    faceOf(key: string): PersonFace {
      const name = key === ME ? 'You' : (nameOf(key) ?? 'Someone');
      return faces.find(({ id }) => id === key) ?? { id: key, name, imageUrl: null, label: name };
    },
    /** "You", or the first name. */
    shortNameOf: (key: string) =>
      key === ME ? 'You' : names.get(key) || firstNameOr(nameOf(key), 'Someone'),
    /** The housemate whom a key stands for that is not in the ledger yet. */
    housemateOf: (key: string) =>
      key.startsWith(HOUSEMATE) ? memberOf(members, key.slice(HOUSEMATE.length)) : undefined,
    reload: async () => void (await Promise.all([ledger.refresh(), pending.refresh()])),
    /** Waits for somebody who has just been added. */
    reloaded: async () => void (await Promise.all([reloaded(ledger), reloaded(pending)])),
  };
}

const NOBODY: ReadonlySet<string> = new Set();

const isLinked = (friends: readonly LedgerFriendRecord[], key: string) =>
  friends.some(({ id, linked_user_id }) => id === key && linked_user_id);

function photoOf(
  friend: LedgerFriendRecord,
  members: readonly GroupMemberRecord[],
  accounts: ReadonlyMap<string, ProfileCard>,
  signed: ReadonlyMap<string, string>,
): string | null {
  const { linked_user_id: account } = friend;
  if (!account) return friendPhoto(friend, null, signed);
  const housemate = memberOf(members, account);
  const own = housemate?.profile?.avatar_url || accounts.get(account)?.avatar_url;
  return personPhoto(friendPhoto(friend, own, signed), memberPhoto(housemate));
}
