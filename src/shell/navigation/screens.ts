/*
 * Maps route names to the options in which they differ from the stack's defaults. AppStack
 * registers a screen for each key, so even an empty object matters, and the native ScreenFrame
 * looks up the routes above a screen here to learn whether they are sheets. Groups that share a
 * presentation are spread in first and single entries follow: a later entry replaces an earlier
 * one whole, it is not merged with it.
 */
import { colors } from '@/ui';
import { COMPACT_SHEET_ROUTES } from '@/ui/sheets/compact-sheet-routes';
import {
  COMPACT_SHEET,
  FULL_SHEET,
  type Presentation,
  PUSH_SCREEN,
  SHEET_50,
  SHEET_75,
  TALL_SHEET,
} from './presentation';

const PUSHED = [
  'add-expense',
  'alerts',
  'assets',
  'change-email',
  'expense/[id]',
  'features',
  'friend/[id]',
  'handover',
  'house-address',
  'house-invites',
  'housemates',
  'inbox',
  'notifications',
  'people',
  'presence',
  'profile',
  'record-payment',
  'roster',
  'security',
  'settle',
  'shopping',
  'travel',
  'trip-settle',
  'trip/[id]',
  'typed-confirm',
  'user/[id]',
  'username',
];

/**
 * 'expense-view/[id]' and 'split/[id]' are set again further down with the card colour, and that
 * later entry wins.
 */
const TALL = [
  'add-housemates',
  'expense-view/[id]',
  'house-name',
  'invite-friends',
  'payid',
  'person-entries',
  'report-user',
  'roster-detail',
  'split/[id]',
];

const FULL = [
  'announce',
  'announcement/[id]',
  'chat/[id]',
  'checklist-item',
  'feedback',
  'hq/announcements',
  'hq/support/[id]',
  'hq/support/index',
  'intro/[feature]',
  'new-friend',
  'new-roster',
  'new-trip',
  'personal-entry',
  'send-feedback',
  'trip-comms',
  'trip-settings',
];

const fade: Presentation = { animation: 'fade' };
/** Can't be swiped away. */
const firmFade: Presentation = { animation: 'fade', gestureEnabled: false };
const camera: Presentation = { presentation: 'fullScreenModal' };
/**
 * Although the screen below may show through, this is not a form sheet, so ScreenFrame counts what
 * lies under it as covered.
 */
const story: Presentation = {
  ...firmFade,
  presentation: 'transparentModal',
  // Pulled down, it uncovers the screen below.
  contentStyle: { backgroundColor: 'transparent' },
};
/**
 * Replaces the default contentStyle as a whole; on the web, SheetFrame paints its panel in this
 * colour.
 */
const onCard: Presentation = { contentStyle: { backgroundColor: colors.card } };
/**
 * The later key replaces the detents [0.58, 1], so the sheet takes the height of its content.
 */
const fitted: Presentation = { ...TALL_SHEET, sheetAllowedDetents: 'fitToContents' };

const all = (names: readonly string[], presentation: Presentation) =>
  Object.fromEntries(names.map((name) => [name, presentation]));

/** Every screen of the root stack that is not shown by the stack's defaults alone. */
export const SCREENS: Record<string, Presentation> = {
  '(tabs)': {},
  ...all(PUSHED, PUSH_SCREEN),
  ...all(COMPACT_SHEET_ROUTES, COMPACT_SHEET),
  ...all(TALL, TALL_SHEET),
  ...all(FULL, FULL_SHEET),
  'new-split': SHEET_75,
  'new-alert': SHEET_50,
  'absence/[id]': fitted,
  'alert/[id]': fitted,

  meal: { ...COMPACT_SHEET, ...onCard },
  'expense-view/[id]': { ...TALL_SHEET, ...onCard },
  'split/[id]': { ...TALL_SHEET, ...onCard },

  welcome: firmFade,
  'sign-in': {},
  onboarding: fade,
  'new-account': firmFade,
  'app-tour': { gestureEnabled: false },
  'how-hovi-works': firmFade,
  'claim-spot': {},
  'join/[code]': {},
  'friend-invite/[code]': {},
  'trip-joined/[id]': firmFade,
  'scan-house-qr': camera,
  'scan-receipt': camera,
  'split-intro': story,
  'trip-intro': story,
};
