import type { Answer } from '@/core/backend/answers';
import type { WithSeatPhoto } from '@/core/photos/seat-photo';
import type { Row } from '@/database';

export type { ExpenseChangeMode, GroupSettings } from '@/database';
/** Features take the rows of houses and trips from here; those of the ledger stand in `money/records` alone. */
export type {
  ExpenseItemRecord,
  ExpenseRecord,
  ExpenseSplitRecord,
  SettlementRecord,
  SettlementTransferRecord,
} from '@/money/records';

/**
 * One person: an account, a placeholder, or what is left of a deleted account. Some reads leave columns out.
 * `merged_into` is the account that took a placeholder over; `share_scans` is null for whoever was never asked.
 */
export type ProfileRecord = Answer<'my_profile'>[number];

/**
 * A house or a trip. `created_by` is a trip's organiser; `place_id` is the address search's name for where a house
 * stands.
 */
export type GroupRecord = Row<'houses'>;

/** One user's membership of a group, as it is stored; those who left stay in the lists. */
export type MembershipRow = Pick<
  Row<'house_members'>,
  'id' | 'house_id' | 'user_id' | 'role' | 'joined_at' | 'left_at' | 'notification_prefs'
> & { profile: MemberProfile | null };

/** The same with what the group calls them: blank for whoever has no name. */
export type GroupMemberRecord = MembershipRow & WithSeatPhoto & MemberNames;

/** Told apart from everybody else who is or was in the group, by no more than it takes: "Jack N.", "Jack Nolan". */
export type MemberNames = { short_name: string; full_name: string };

/** The columns of a profile that every list of members brings. */
export type MemberProfile = Pick<
  ProfileRecord,
  'id' | 'name' | 'avatar_url' | 'avatar_color' | 'username' | 'is_placeholder' | 'merged_into' | 'deleted_at'
>;
