import type {
  HouseInvitePreview,
  TripCardPreview,
  TripInvitePreview,
} from '@/core/invitations/group-previews';
import type { GroupRecord, GroupSettings } from '@/core/records';
import { firstNameOr, shortNames } from '@/money/person-labels';

export type TicketPerson = { id: string; name?: string | null; avatarUrl: string | null };

/** What the cards and pages of a trip's invitation show. */
export type TripTicket = {
  id: string;
  name: string;
  cover: string | null;
  /** Calendar days. */
  start: string | null;
  end: string | null;
  /** Everybody on the trip but the viewer; can be more than there are faces. */
  memberCount: number;
  /** The organiser first, where there is one. */
  people: TicketPerson[];
  /** Their first name. */
  organiser: string | null;
};

/** The previews of the backend have been seen without a count. */
const countOf = (count: unknown) => Number(count) || 0;

const factsOf = ({ cover, start_date, end_date }: GroupSettings) => ({
  cover: cover ?? null,
  start: start_date ?? null,
  end: end_date ?? null,
});

/** When no more is known than that the code's group is a trip. */
export const ticketFromHousePreview = (preview: HouseInvitePreview): TripTicket => ({
  id: preview.house_id,
  name: preview.name,
  ...factsOf({}),
  memberCount: countOf(preview.member_count),
  people: [],
  organiser: null,
});

/** The card for people who are not signed in, which names nobody's id. */
export function ticketFromAnonCard(card: TripCardPreview): TripTicket {
  const people = (card.members ?? []).map(({ name, avatar_url }, index) => ({
    id: `${card.group_id}:${index}`,
    name: name?.trim() || 'Someone',
    avatarUrl: avatar_url ?? null,
  }));
  return {
    id: card.group_id,
    name: card.name,
    ...factsOf(card.settings ?? {}),
    memberCount: Math.max(people.length, countOf(card.member_count)),
    people,
    organiser: firstNameOr(card.organiser, null),
  };
}

export function ticketFromTripPreview(preview: TripInvitePreview, me: string | null): TripTicket {
  const people = preview.members
    .filter(({ id }) => id !== me)
    .map(({ id, name, avatar_url }) => ({ id, name, avatarUrl: avatar_url }));
  return {
    id: preview.group_id,
    name: preview.name,
    ...factsOf(preview.settings ?? {}),
    memberCount: Math.max(people.length, countOf(preview.member_count) - (preview.is_member ? 1 : 0)),
    people,
    organiser: shortNames(preview.members).get(preview.members[0]?.id ?? '') || null,
  };
}

type GroupPerson = TicketPerson & { admin: boolean };

export function ticketFromGroup(
  group: Pick<GroupRecord, 'id' | 'name' | 'settings'>,
  members: readonly GroupPerson[],
  me: string | null,
): TripTicket {
  const others = members.filter(({ id }) => id !== me);
  const organiser = others.find(({ admin }) => admin);
  const inOrder = organiser ? [organiser, ...others.filter((other) => other !== organiser)] : others;
  return {
    id: group.id,
    name: group.name,
    ...factsOf(group.settings),
    memberCount: others.length,
    people: inOrder.map(({ id, name, avatarUrl }) => ({ id, name, avatarUrl })),
    organiser: shortNames(members).get(organiser?.id ?? '') || null,
  };
}
