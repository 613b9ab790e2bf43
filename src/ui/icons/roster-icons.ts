import { APP_ICONS } from './app-icons';
import type { IconName } from './icon';

/** The kinds of chore, in the order in which they are offered. */
export const ROSTER_ICONS = [
  { key: 'cooking', label: 'Cooking', icon: APP_ICONS.meal },
  { key: 'kitchen', label: 'Kitchen clean', icon: 'brush-outline' },
  { key: 'living', label: 'Living room', icon: 'tv-outline' },
  { key: 'bins', label: 'Bins', icon: 'trash-outline' },
  { key: 'bathroom', label: 'Bathroom', icon: 'sparkles-outline' },
  { key: 'laundry', label: 'Laundry', icon: 'shirt-outline' },
  { key: 'shopping', label: 'Shopping', icon: APP_ICONS.shopping },
  { key: 'general', label: 'Something else', icon: 'ellipsis-horizontal-circle-outline' },
] as const satisfies readonly { key: string; label: string; icon: IconName }[];

export type RosterKind = (typeof ROSTER_ICONS)[number]['key'];

/** The kind that a new roster starts with. */
export const DEFAULT_ROSTER_ICON: RosterKind = 'general';

/** Rosters made by early versions of the app hold an emoji, some with and some without U+FE0F at its end. */
const EMOJI_KINDS = new Map<string, RosterKind>([
  ['\u{1F373}', 'cooking'],
  ['\u{1F9FD}', 'kitchen'],
  ['\u{1F6CB}\uFE0F', 'living'],
  ['\u{1F6CB}', 'living'],
  ['\u{1F5D1}\uFE0F', 'bins'],
  ['\u{1F5D1}', 'bins'],
  ['\u{1F6BF}', 'bathroom'],
  ['\u{1F6C1}', 'bathroom'],
  ['\u{1F9F9}', 'general'],
  ['\u{1F9FA}', 'laundry'],
  ['\u{1F6D2}', 'shopping'],
]);

/** The icon for what a roster has stored; there is always one. */
export function rosterIcon(stored: string | null | undefined): IconName {
  const key = stored ? (EMOJI_KINDS.get(stored) ?? stored) : DEFAULT_ROSTER_ICON;
  return (ROSTER_ICONS.find((kind) => kind.key === key) ?? ROSTER_ICONS.at(-1)!).icon;
}
