import type { IconName } from './icon';

/** One icon for each feature, wherever it is named. */
export const APP_ICONS = {
  scan: 'scan-outline',
  addExpense: 'add-circle-outline',
  activity: 'pulse-outline',
  settle: 'swap-horizontal-outline',
  roster: 'repeat-outline',
  meal: 'restaurant-outline',
  shopping: 'cart-outline',
  alerts: 'megaphone-outline',
  presence: 'calendar-outline',
  members: 'people-multiple-outline',
  assets: 'cube-outline',
  house: 'home-outline',
  features: 'options-outline',
  travel: 'airplane-outline',
  notifications: 'notifications-outline',
  security: 'lock-closed-outline',
  contact: 'chatbubbles-outline',
  privacy: 'shield-checkmark-outline',
  terms: 'document-text-outline',
  addHousemate: 'person-add-outline',
  friends: 'people-outline',
} as const satisfies Record<string, IconName>;
