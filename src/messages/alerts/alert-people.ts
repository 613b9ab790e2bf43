import { memberPhoto } from '@/core/groups/member-faces';
import { useActiveMembers } from '@/core/session/session-provider';
import { FORMER_HOUSEMATE } from '@/money/person-labels';

/** Names and photos of the present members; who has left is a former housemate. */
export function useAlertPeople() {
  const members = useActiveMembers();
  const memberOf = (userId: string) => members.find(({ user_id }) => user_id === userId);
  return {
    members,
    nameOf: (userId: string) => memberOf(userId)?.profile?.name || FORMER_HOUSEMATE,
    photoOf: (userId: string) => memberPhoto(memberOf(userId)),
  };
}
