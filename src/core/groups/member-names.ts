import type { MemberNames, MembershipRow } from '@/core/records';
import { firstNameOf, fullNames, shortNames } from '@/money/person-labels';

/**
 * Gives the people of a group the names by which every screen calls them. `members` are all who are or were in it: names
 * stand in what was spent long after somebody has left.
 */
export function withNames<Member extends MembershipRow>(
  members: readonly Member[],
): (Member & MemberNames)[] {
  // Whoever has claimed a spot has its name to themselves.
  const people = members
    .filter(({ profile }) => !profile?.merged_into)
    .map(({ user_id, profile }) => ({ ...profile, id: user_id }));
  const short = shortNames(people);
  const full = fullNames(people);
  return members.map((member) => {
    const own = member.profile?.name?.trim() ?? '';
    return {
      ...member,
      short_name: short.get(member.user_id) ?? firstNameOf(own),
      full_name: full.get(member.user_id) ?? own,
    };
  });
}
