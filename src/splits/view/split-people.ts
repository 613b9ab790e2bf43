import type { ProfileCard } from '@/core/people/profiles';
import type { ProfileRecord } from '@/core/records';
import type { FriendSplitOwner, FriendSplitShare } from '@/money/friend-split';
import { shortNames } from '@/money/person-labels';
import type { LedgerFriendRecord } from '@/money/records';
import { friendPhoto, namedFaces, type PersonFace } from '@/ui/people';

type Sources = {
  /** The viewer's own profile. */
  me: Pick<ProfileRecord, 'id' | 'name' | 'avatar_url'> | null;
  friends: readonly LedgerFriendRecord[];
  shares: readonly FriendSplitShare[];
  profiles: ReadonlyMap<string, ProfileCard>;
  /** Addresses of the photos that the viewer gave people. */
  signed: ReadonlyMap<string, string>;
};

/** The viewer's own line is the one that is called so. */
const isViewer = ({ name }: FriendSplitOwner) => name === 'You';

/** Draws the people of a split with the best photo that there is of each. */
export function splitFaces(sources: Sources): (people: readonly FriendSplitOwner[]) => PersonFace[] {
  const { me, friends, shares, profiles, signed } = sources;
  const accountPhoto = (userId: string | null | undefined) =>
    (userId && profiles.get(userId)?.avatar_url) || null;

  function photoOf(person: FriendSplitOwner): string | null {
    if (isViewer(person)) return me?.avatar_url ?? null;
    const stored = shares.find(
      ({ friendId, userId }) => friendId === person.friendId && userId === person.userId,
    );
    const row = friends.find(({ id }) => id === person.friendId);
    const own = row ? friendPhoto(row, accountPhoto(row.linked_user_id), signed) : null;
    return accountPhoto(person.userId) ?? stored?.avatarUrl ?? own;
  }

  return (people) =>
    namedFaces(
      people.map((person) => ({
        id: person.userId ?? person.friendId ?? 'owner',
        name: isViewer(person) ? me?.name || 'You' : person.name,
        imageUrl: photoOf(person),
        you: isViewer(person),
      })),
    );
}

/** What the people of a bill are called beside each other. */
export function splitNames(people: readonly FriendSplitOwner[]): (person: FriendSplitOwner) => string {
  const idOf = ({ friendId, userId }: FriendSplitOwner) => friendId ?? userId ?? 'owner';
  const names = shortNames(people.map((person) => ({ id: idOf(person), name: person.name })));
  return (person) => names.get(idOf(person)) || 'Someone';
}

/** "With Ana", "With Ana & Ben", "With Ana & 2 others"; the viewer is not told of themselves. */
export function withWhom(people: readonly FriendSplitOwner[]): string {
  const others = people.filter((person) => !isViewer(person));
  const [first, second, ...rest] = others.map(splitNames(others));
  if (!first) return 'Split';
  if (!second) return `With ${first}`;
  return rest.length ? `With ${first} & ${rest.length + 1} others` : `With ${first} & ${second}`;
}
