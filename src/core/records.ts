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

/** One person: an account, a placeholder, or what is left of a deleted account. Some reads leave columns out. */
export type ProfileRecord = Pick<
  Answer<'my_profile'>[number],
  | 'id'
  | 'name'
  | 'avatar_url'
  | 'avatar_color'
  | 'username'
  | 'username_chosen'
  | 'username_changed_at'
  | 'city'
  | 'country'
  | 'arrived_year'
  | 'created_at'
  | 'last_seen_at'
  | 'deleted_at'
  | 'onboarding_seen'
  // Null: never asked.
  | 'share_scans'
  | 'news_push'
  | 'friends_push'
  | 'social_push'
  | 'is_placeholder'
  // The account that took this placeholder over.
  | 'merged_into'
  | 'house_optional'
  | 'splits_intro_seen'
  | 'trips_intro_seen'
>;

/** A house or a trip. */
export type GroupRecord = Pick<
  Row<'houses'>,
  | 'id'
  | 'type'
  | 'name'
  | 'currency'
  | 'status'
  // On a trip, the organiser.
  | 'created_by'
  | 'created_at'
  | 'settings'
  | 'features'
  | 'note'
  | 'note_updated_at'
  | 'note_updated_by'
  | 'pinned_message_id'
  | 'invite_code'
  | 'invite_code_expires_at'
  | 'address'
  | 'addr_unit'
  | 'addr_number'
  | 'addr_street'
  | 'addr_suburb'
  | 'addr_state'
  | 'addr_postcode'
  | 'lat'
  | 'lng'
  // The address search's name for where the house stands.
  | 'place_id'
>;

/** One user's membership of a group; those who left stay in the lists. */
export type GroupMemberRecord = WithSeatPhoto &
  Pick<
    Row<'house_members'>,
    'id' | 'house_id' | 'user_id' | 'role' | 'joined_at' | 'left_at' | 'notification_prefs'
  > & { profile: MemberProfile | null };

/** The columns of a profile that every list of members brings. */
export type MemberProfile = Pick<
  ProfileRecord,
  'id' | 'name' | 'avatar_url' | 'avatar_color' | 'username' | 'is_placeholder' | 'merged_into' | 'deleted_at'
>;
