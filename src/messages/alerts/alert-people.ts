/*
 * Looks up names and photos by user id among the active members, so an alert whose sender has left
 * can still be drawn.
 */
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName } from '@/core/groups/people';
import { useActiveMembers } from '@/core/session/session-provider';
import { FORMER_HOUSEMATE } from '@/money/person-labels';

/** Names and photos of the present members; who has left is a former housemate. */
export function useAlertPeople() {
  const members = useActiveMembers();
  return {
    members,
    nameOf(userId: string) {
      const member = memberOf(members, userId);
      return member ? housemateName(member) : FORMER_HOUSEMATE;
    },
    shortNameOf(userId: string) {
      // Two fallbacks: a present member without a short name is "Housemate", an id without a
      // member is a former one.
      const member = memberOf(members, userId);
      return member ? member.short_name || 'Housemate' : FORMER_HOUSEMATE;
    },
    photoOf: (userId: string) => memberPhoto(memberOf(members, userId)),
  };
}
