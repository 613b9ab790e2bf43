import type { ProfileRecord } from '@/core/records';

/** The switches of the finish screen. */
export type NotificationChoices = {
  /** Somebody pays the user. */
  paid: boolean;
  /** A housemate adds an expense that includes the user. */
  expenses: boolean;
  /** Friend requests and ledger invitations. */
  social: boolean;
  /** From the maker. */
  news: boolean;
};

type Flags = Record<string, boolean> | null | undefined;

/** Those of the profile and of the membership, for somebody who has been here before. */
export const defaultNotifications = (
  profile?: Pick<ProfileRecord, 'friends_push' | 'social_push' | 'news_push'> | null,
  inHouse?: Flags,
): NotificationChoices => ({
  paid: profile?.friends_push ?? true,
  expenses: inHouse?.expenses ?? true,
  social: profile?.social_push ?? true,
  news: profile?.news_push ?? false,
});

export const profilePushPatch = ({ paid, social, news }: NotificationChoices) =>
  ({ friends_push: paid, social_push: social, news_push: news }) satisfies Partial<ProfileRecord>;

export const mergeNotificationPrefs = (prefs: Flags, { expenses, paid }: NotificationChoices) => ({
  ...prefs,
  expenses,
  settlements: paid,
});

/** The features that setting up a house switches on. */
export type FeatureChoices = { alerts: boolean; shopping: boolean };

export const defaultFeatures = (): FeatureChoices => ({ alerts: true, shopping: true });

export const mergeFeatures = (features: Flags, { alerts, shopping }: FeatureChoices) => ({
  ...features,
  alerts,
  shopping,
});
