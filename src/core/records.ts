import type { WithSeatPhoto } from '@/core/photos/seat-photo';

/** Features take the rows of houses and trips from here; those of the ledger stand in `money/records` alone. */
export type {
  ExpenseItemRecord,
  ExpenseRecord,
  ExpenseSplitRecord,
  SettlementRecord,
  SettlementTransferRecord,
} from '@/money/records';

/** One person: an account, a placeholder, or what is left of a deleted account. Some reads leave columns out. */
export type ProfileRecord = {
  id: string;
  name: string | null;
  avatar_url: string | null;
  avatar_color: string | null;
  username: string | null;
  username_chosen: boolean;
  username_changed_at: string | null;
  city: string | null;
  country: string | null;
  arrived_year: number | null;
  created_at: string;
  last_seen_at: string | null;
  deleted_at: string | null;
  onboarding_seen: boolean;
  /** Null: never asked. */
  share_scans: boolean | null;
  news_push: boolean;
  friends_push: boolean;
  social_push: boolean;
  is_placeholder: boolean;
  /** The account that took this placeholder over. */
  merged_into: string | null;
  house_optional: boolean;
  splits_intro_seen: boolean;
  trips_intro_seen: boolean;
};

/** Who may change an expense: its owners alone, anyone, or anyone after asking. */
export type ExpenseChangeMode = 'ask' | 'anyone' | 'owners';

export type GroupSettings = {
  expense_changes?: ExpenseChangeMode;
  start_date?: string | null;
  end_date?: string | null;
  destination?: string | null;
  cover?: string | null;
  ended_at?: string | null;
  members_can_invite?: boolean;
  expense_alert_cents?: number;
};

/** A house or a trip. */
export type GroupRecord = {
  id: string;
  type: 'house' | 'trip';
  name: string;
  currency: string;
  status: 'active' | 'ended';
  /** On a trip, the organiser. */
  created_by: string;
  created_at: string;
  settings: GroupSettings;
  features: Record<string, boolean> | null;
  note: string | null;
  note_updated_at: string | null;
  note_updated_by: string | null;
  pinned_message_id: string | null;
  invite_code: string | null;
  invite_code_expires_at: string | null;
  address: string | null;
  addr_unit: string | null;
  addr_number: string | null;
  addr_street: string | null;
  addr_suburb: string | null;
  addr_state: string | null;
  addr_postcode: string | null;
  lat: number | null;
  lng: number | null;
  /** The address search's name for where the house stands. */
  place_id: string | null;
};

/** One user's membership of a group; those who left stay in the lists. */
export type GroupMemberRecord = WithSeatPhoto & {
  id: string;
  house_id: string;
  user_id: string;
  role: 'admin' | 'member';
  joined_at: string;
  left_at: string | null;
  notification_prefs: Record<string, boolean> | null;
  profile: MemberProfile | null;
};

/** The columns of a profile that every list of members brings. */
export type MemberProfile = Pick<
  ProfileRecord,
  'id' | 'name' | 'avatar_url' | 'avatar_color' | 'username' | 'is_placeholder' | 'merged_into' | 'deleted_at'
>;
