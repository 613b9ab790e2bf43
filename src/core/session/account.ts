import { sameIfEqual } from '@/core/data/keep-rows';
import { applySeatPhotos, type seatPhotoMap } from '@/core/photos/seat-photos';
import type { GroupMemberRecord, GroupRecord, ProfileRecord } from '@/core/records';
import type { AccountAnswers, SessionSnapshot } from './account-data';

/** What is known of the account. "Known for" names the user for whom a part was loaded or restored. */
export type Account = {
  profile: ProfileRecord | null;
  profileKnownFor: string | null;
  house: GroupRecord | null;
  members: GroupMemberRecord[];
  houseKnownFor: string | null;
  isAppAdmin: boolean;
  /** "stale": the last load failed, but the account is known. Else it never was, for want of a network or of a right. */
  status: 'none' | 'stale' | 'unknown' | 'refused';
};

export const NO_ACCOUNT: Account = {
  profile: null,
  profileKnownFor: null,
  house: null,
  members: [],
  houseKnownFor: null,
  isAppAdmin: false,
  status: 'none',
};

/** The account after a load. What could not be read stays as it was, or comes from the user's last good load. */
export function withAnswers(
  known: Account,
  userId: string,
  { profile, home, isAppAdmin }: AccountAnswers,
  snapshot: SessionSnapshot | null,
): Account {
  const next = { ...known };
  if (!profile.failed) {
    next.profile = sameIfEqual(known.profile, profile.value);
    Object.assign(next, { profileKnownFor: userId, isAppAdmin });
  } else if (snapshot) {
    next.isAppAdmin = snapshot.isAppAdmin === true;
    if (known.profileKnownFor !== userId) {
      Object.assign(next, { profile: snapshot.profile, profileKnownFor: userId });
    }
  }
  const restored = known.houseKnownFor !== userId ? snapshot : null;
  const found = home.value ?? restored;
  if (found) {
    next.house = sameIfEqual(known.house, found.house);
    next.members = sameIfEqual(known.members, withKnownPhotos(found.members, known.members));
    next.houseKnownFor = userId;
  }
  const isKnown = next.profileKnownFor === userId && next.houseKnownFor === userId;
  const anyFailed = profile.failed || home.failed;
  const isRefused = [profile, home].some((answer) => answer.failed && answer.refused);
  if (isKnown) next.status = anyFailed ? 'stale' : 'none';
  else next.status = isRefused ? 'refused' : 'unknown';
  return sameIfEqual(known, next);
}

type SeatPhotos = NonNullable<Awaited<ReturnType<typeof seatPhotoMap>>>;

export function withMemberPhotos(known: Account, photos: SeatPhotos): Account {
  const members = sameIfEqual(known.members, applySeatPhotos(withoutPhotos(known.members), photos));
  return members === known.members ? known : { ...known, members };
}

/** The photos of seats come after their members: until then the known ones stay. */
function withKnownPhotos(members: GroupMemberRecord[], known: GroupMemberRecord[]): GroupMemberRecord[] {
  const photos = new Map(known.map((member) => [member.user_id, member]));
  return members.map((member) => {
    const { seat_photo_url, seat_photo_color } = photos.get(member.user_id) ?? {};
    return seat_photo_url ? { ...member, seat_photo_url, seat_photo_color } : member;
  });
}

const withoutPhotos = (members: GroupMemberRecord[]) =>
  members.map(({ seat_photo_url, seat_photo_color, ...member }) => member);
