/** What screens draw with. The rest of the kit (icons, motion, palette, the sheet tracker …) has modules of its own. */
export { Avatar } from './avatar';
export { AvatarStack } from './avatar-stack';
export { BrandMark } from './brand-mark';
export { Button } from './button';
export { Card } from './card';
export { Chip } from './chip';
export { ChosenTick } from './chosen-tick';
export { DashedRule } from './dashed-rule';
export { EmptyState } from './empty-state';
export { FAB } from './fab';
export { MAX_FONT_SCALE, MAX_FONT_SCALE_TIGHT, TightText, useFontScaleCap } from './font-scale';
export { Ghost } from './ghost';
export { Group } from './group';
export { GROUP_TILE_WIDTH, GroupTile } from './group-tile';
export { HeadButton, HeaderIconButton } from './header-buttons';
export {
  HEADER_BUTTON,
  HEADER_DISC,
  HEADER_ROW,
  HEADER_SLOT_GAP,
  headerSlotWidth,
  SHEET_HEADER_TOP,
} from './header-metrics';
export { Hero } from './hero';
export { TAB_HERO, TAB_HERO_RAMP } from './hero-block';
export { HoviIconTile, ICON_SIZE, IconTile, wash } from './icon-tile';
export { Input } from './input';
export { ListRow } from './list-row';
export { Money } from './money';
export { moneyText } from './money-text';
export { OfflineNotice } from './offline-notice';
export { PAGE_HEAD_HEIGHT, PageHead } from './page-head';
export { PersonChip } from './person-chip';
export { avatarColor, personColor } from './person-colors';
export { PhotoLightbox } from './photo-lightbox';
export { Row } from './row';
export { Screen } from './screen';
export { SectionTitle } from './section-title';
export { Sheet } from './sheet';
export { SheetAction } from './sheet-action';
export { SheetDivider } from './sheet-divider';
export { SheetHeader } from './sheet-header';
export { SheetFoot, SheetHead, SheetScroll } from './sheet-scroll';
export { ghostGrey, Skeleton, SkeletonCircle, SkeletonLine } from './skeleton';
export { SkeletonHeroBlock } from './skeleton-hero-block';
export { Text } from './text';
export { TileRail } from './tile-rail';
export { TOAST_MS, Toast } from './toast';
export { Toggle } from './toggle';
export {
  avatarSize,
  BOTTOM_INSET,
  bodyMedium,
  captionMedium,
  colors,
  control,
  discRipple,
  duration,
  easing,
  elevation,
  fonts,
  iconSize,
  isAndroid,
  labelMax,
  money,
  PAGE_PAD,
  pressedOpacity,
  RowValueContext,
  radius,
  ringWidth,
  rippleInk,
  rippleOnInk,
  rowCaption,
  rowRipple,
  space,
  spring,
  tabular,
  textVariants,
  type,
} from './tokens';
