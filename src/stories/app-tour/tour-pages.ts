/*
 * Holds the fixed content of the app tour: the words, icon and colours of its pages, and the text
 * of a sample receipt. The pages are plain data in reading order, so changing the tour's wording
 * or order means editing the array. The sample is kept as separate lines of text, which the
 * receipt demo hands to the same parsing module that handles real photos.
 */
import { colors } from '@/ui';
import type { HoviIconName } from '@/ui/icons/hovi-icon';

export type TourPage = {
  eyebrow: string;
  title: string;
  body: string;
  icon: HoviIconName;
  /** The panel's colour, and that of the page number on it. */
  tint: string;
  /**
   * Has to be readable on `tint`, so change the two together: accent goes with onAccent, while
   * positive and navy both go with onNavy.
   */
  tintInk: string;
  detail: string;
};

export const TOUR_PAGES: readonly TourPage[] = [
  {
    eyebrow: 'Welcome home',
    title: 'Your whole house, one swipe away.',
    body: 'Swipe left and right to move between Hovi, Home, Activity, Ledger, House and Settings. The top rail always shows where you are.',
    icon: 'home',
    tint: colors.accent,
    tintInk: colors.onAccent,
    detail: 'You can also tap any name in the top rail.',
  },
  {
    eyebrow: 'Shared money',
    title: 'Log it once. Hovi does the splitting.',
    body: 'Add an expense manually or scan a receipt. Split equally, choose specific people, assign receipt items, or use days home for household bills.',
    icon: 'add-expense',
    tint: colors.accent,
    tintInk: colors.onAccent,
    detail: 'Everyone sees the same activity and balances.',
  },
  {
    eyebrow: 'Running the house',
    title: 'The useful things live where you expect.',
    body: 'Home holds everyday shortcuts like the shopping list and house alerts. House is where you manage people, rules, address and time away.',
    icon: 'house-rules',
    tint: colors.positive,
    tintInk: colors.onNavy,
    detail: 'House features can be switched on or off any time.',
  },
  {
    eyebrow: 'Settle up',
    title: 'Turn a month of IOUs into a clean slate.',
    body: 'Hovi works out the smallest set of transfers. Lock the period, mark each payment received, then close it without changing the history.',
    icon: 'settle-up',
    tint: colors.navy,
    tintInk: colors.onNavy,
    detail: 'Nothing disappears. Closed periods stay available for reference.',
  },
];

/**
 * The four prices add up to the total line, 3.42 + 3.10 + 5.50 + 6.20 = 18.22, so change the total
 * along with any price.
 */
export const SAMPLE_RECEIPT = [
  'COLES',
  'BANANAS 3.42',
  'COLES FULL CREAM MILK 3.10',
  'SOURDOUGH LOAF 5.50',
  'FREE RANGE EGGS 6.20',
  'TOTAL 18.22',
];
