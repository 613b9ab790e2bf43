import type { GroupMemberRecord } from '@/core/records';

/** Gives first names; whoever is not among the members is a housemate. */
export function firstNames(members: readonly GroupMemberRecord[]): (userId: string) => string {
  const names = new Map(
    members.map(({ user_id, profile }) => [user_id, profile?.name?.trim().split(' ')[0]]),
  );
  return (userId) => names.get(userId) || 'Housemate';
}
