import { fetchGroup } from '@/core/groups/groups';
import { memberPhoto } from '@/core/groups/member-faces';
import { activeMembers, fetchGroupMembers } from '@/core/groups/members';
import { type TripTicket, ticketFromGroup } from './ticket';

/** Of a trip that the viewer is on; null when they may not see it. */
export async function fetchTicket(tripId: string, me: string | null): Promise<TripTicket | null> {
  const [trip, members] = await Promise.all([fetchGroup(tripId), fetchGroupMembers(tripId)]);
  if (!trip) return null;
  const people = activeMembers(members).map((member) => ({
    id: member.user_id,
    name: member.profile?.name ?? '',
    avatarUrl: memberPhoto(member),
    admin: member.role === 'admin',
  }));
  return ticketFromGroup(trip, people, me);
}
