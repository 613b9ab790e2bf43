/** What screens draw with. The rest of the kit (icons, motion, palette, the sheet tracker …) has modules of its own. */

export { MAX_FONT_SCALE, MAX_FONT_SCALE_TIGHT, TightText } from './base/font-scale';
export { Row } from './base/row';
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
  radius,
  ringWidth,
  rippleOnInk,
  rowCaption,
  rowRipple,
  space,
  spring,
  tabular,
  textVariants,
  type,
} from './base/tokens';
export { Button } from './controls/button';
export { Chip } from './controls/chip';
export { ChosenTick } from './controls/chosen-tick';
export { FAB } from './controls/fab';
export { Input } from './controls/input';
export { Toggle } from './controls/toggle';
export { HeadButton } from './headers/header-buttons';
export { HEADER_ROW, HEADER_SLOT_GAP, headerSlotWidth, SHEET_HEADER_TOP } from './headers/header-metrics';
export { Hero } from './headers/hero';
export { TAB_HERO } from './headers/hero-block';
export { PageHead } from './headers/page-head';
export { Screen } from './headers/screen';
export { BrandMark } from './icons/brand-mark';
export { HoviIconTile, IconTile, wash } from './icons/icon-tile';
export { Card, CardDivider } from './lists/card';
export { DashedRule } from './lists/dashed-rule';
export { Group } from './lists/group';
export { GroupTile } from './lists/group-tile';
export { ListRow } from './lists/list-row';
export { SectionTitle } from './lists/section-title';
export { TileRail } from './lists/tile-rail';
export { Avatar } from './people/avatar';
export { AvatarStack } from './people/avatar-stack';
export { PersonChip } from './people/person-chip';
export { avatarColor, personColor } from './people/person-colors';
export { PhotoLightbox } from './photos/photo-lightbox';
export { Sheet } from './sheets/sheet';
export { SheetAction } from './sheets/sheet-action';
export { SheetDivider } from './sheets/sheet-divider';
export { SheetHeader, SheetTop } from './sheets/sheet-header';
export { SheetSave } from './sheets/sheet-save';
export { SheetFoot, SheetHead, SheetScroll } from './sheets/sheet-scroll';
export { SkeletonHeroBlock } from './skeletons/skeleton-hero-block';
export { EmptyState } from './states/empty-state';
export { Ghost } from './states/ghost';
export { OfflineNotice } from './states/offline-notice';
export { Skeleton, SkeletonCircle, SkeletonLine } from './states/skeleton';
export { ErrorText } from './text/error-text';
export { Label } from './text/label';
export { Money } from './text/money';
export { moneyText } from './text/money-text';
export { Text } from './text/text';
export { Toast } from './toasts/toast';
