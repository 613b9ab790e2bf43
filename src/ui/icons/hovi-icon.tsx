/*
 * Draws the pictograms of the app's features and gives each its colours. One table ties a
 * feature's name to a colour family and a glyph, and a second table holds the ink and the wash of
 * each family. `HoviIcon` looks the name up in both: the glyph goes to `Glyph`, the ink is the
 * default colour. The brand's entry has no glyph and is drawn by `BrandGlyph` instead. Tiles that
 * need the matching ground take it from `hoviIconStyle`, so an icon and its tile come from the
 * same family.
 */
import AddInvoice from '@hugeicons/core-free-icons/AddInvoiceIcon';
import ArrowReloadHorizontal from '@hugeicons/core-free-icons/ArrowReloadHorizontalIcon';
import CalendarCheck from '@hugeicons/core-free-icons/CalendarCheckIcon';
import CalendarCheckIn from '@hugeicons/core-free-icons/CalendarCheckIn01Icon';
import CalendarDays from '@hugeicons/core-free-icons/CalendarDaysIcon';
import DiscountTag from '@hugeicons/core-free-icons/DiscountTag01Icon';
import DivideSignCircle from '@hugeicons/core-free-icons/DivideSignCircleIcon';
import Invoice from '@hugeicons/core-free-icons/Invoice02Icon';
import MapPinHouse from '@hugeicons/core-free-icons/MapPinHouseIcon';
import MoneyExchange from '@hugeicons/core-free-icons/MoneyExchange01Icon';
import ScanText from '@hugeicons/core-free-icons/ScanTextIcon';
import ShoppingBasket from '@hugeicons/core-free-icons/ShoppingBasket03Icon';
import TaskDaily from '@hugeicons/core-free-icons/TaskDaily01Icon';
import TimelineList from '@hugeicons/core-free-icons/TimelineListIcon';
import type { IconSvgObject } from '@hugeicons/core-free-icons/types';
import { View } from 'react-native';
import { alpha, palette } from '../base/palette';
import { BrandGlyph } from './brand-mark';
import { Glyph } from './glyph';
import { iconGlyphs } from './icon-glyphs';

/**
 * Coral and gold share the marigold ink and differ only in the strength of the wash, 0.14 against
 * 0.18. On a ground that doesn't come from here, icons of these two families look alike in colour.
 */
const FAMILIES = {
  coral: { ink: palette.marigold, wash: alpha(palette.marigold, 0.14) },
  gold: { ink: palette.marigold, wash: alpha(palette.marigold, 0.18) },
  green: { ink: palette.positive, wash: alpha(palette.positive, 0.14) },
  navy: { ink: palette.ink, wash: alpha(palette.ink, 0.1) },
} as const;

/**
 * Ties the first item of each feature's entry to a key of the table above, so a misspelt family
 * fails to compile.
 */
type Family = keyof typeof FAMILIES;

/**
 * Each entry is a family and a glyph; null in place of the glyph means that the brand's own shape
 * is drawn. `satisfies` checks the entries yet keeps the exact keys, from which `HoviIconName` is
 * made; a plain `Record<string, …>` annotation would widen that type to any string. Two features
 * may share a drawing: `home-map-pin` and `house-address` both use MapPinHouse, one in coral and
 * one in navy.
 */
const FEATURES = {
  'hovi-brand': ['navy', null],
  home: ['gold', iconGlyphs.home],
  'home-map-pin': ['coral', MapPinHouse],
  'scan-receipt': ['coral', ScanText],
  'add-expense': ['coral', AddInvoice],
  activity: ['coral', TimelineList],
  'settle-up': ['gold', MoneyExchange],
  roster: ['gold', TaskDaily],
  shopping: ['gold', ShoppingBasket],
  'house-alert': ['coral', iconGlyphs['megaphone-outline']],
  'offers-discounts': ['gold', DiscountTag],
  'days-home': ['green', CalendarCheckIn],
  'house-rules': ['gold', iconGlyphs['document-text-outline']],
  'add-housemate': ['coral', iconGlyphs['person-add-outline']],
  'house-address': ['navy', MapPinHouse],
  'receipt-bill': ['coral', Invoice],
  'split-equally': ['green', DivideSignCircle],
  'split-by-days': ['green', CalendarDays],
  'split-by-shares': ['green', iconGlyphs['pie-chart-outline']],
  'take-turns': ['gold', ArrowReloadHorizontal],
  'fixed-days': ['gold', CalendarCheck],
} as const satisfies Record<string, readonly [Family, IconSvgObject | null]>;

/**
 * Follows the table: a new entry there is a valid name at once, and a removed one breaks the code
 * that still names it.
 */
export type HoviIconName = keyof typeof FEATURES;

/**
 * `Object.keys` is typed as plain strings, hence the cast. The names come in the order in which
 * the table lists them.
 */
export const hoviIconNames = Object.keys(FEATURES) as HoviIconName[];

/** The colour families of the feature icons: the icon's ink and its tile's wash. */
export function hoviIconPalette(): typeof FAMILIES {
  // This is the shared table itself and not a copy. `as const` makes it read-only for the compiler
  // alone, so a write forced past the types would recolour every icon that is drawn afterwards.
  return FAMILIES;
}

export function hoviIconStyle(name: HoviIconName): (typeof FAMILIES)[Family] {
  // For `shopping` the entry starts with 'gold', so the result is the marigold ink with the 0.18
  // wash. There is no fallback: a name from outside the table would throw here, so a string from
  // data has to be checked before it is passed in.
  return FAMILIES[FEATURES[name][0]];
}

type HoviIconProps = {
  name: HoviIconName;
  /**
   * In layout units, the side of the square that the icon fills; 24 when absent.
   */
  size?: number;
  /** The family's ink when absent. */
  color?: string;
  /** Thicker strokes. */
  active?: boolean;
};

/** The pictogram of a feature. */
export function HoviIcon({
  name,
  size = 24,
  color = hoviIconStyle(name).ink,
  active = false,
}: HoviIconProps) {
  // Null for `hovi-brand` alone.
  const glyph = FEATURES[name][1];
  // When not active, `undefined` leaves each element the stroke width that the set gave it. The 2
  // replaces that width only on elements that have one, so parts without a stroke stay as they
  // are.
  if (glyph) return <Glyph glyph={glyph} size={size} color={color} strokeWidth={active ? 2 : undefined} />;
  // The brand's shape is narrower than it is high: at a size of 24 it is about 18.3 wide. The
  // square box around it makes it take the same room as the other icons and keeps it centred.
  // `active` changes nothing here, as the shape is filled and not stroked.
  return (
    <View style={{ width: size, height: size, alignItems: 'center', justifyContent: 'center' }}>
      <BrandGlyph size={size} color={color} />
    </View>
  );
}
