import type { LayoutRectangle } from 'react-native';
import { useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';
import { HEADER_ROW, type } from '@/ui';
import {
  type HeaderCollapse,
  type LedgerConstants,
  type LedgerFoldGeometry,
  ledgerGeometry,
  ledgerPose,
  pieceStyle,
} from '@/ui/headers';
import type { TitleLayout } from '@/ui/headers/app-header';
import { FACE, HERO_FACE, TITLE_GAP } from './ledger-frame';

/** The edge's travel over which a long name hands over to its copy on one line. */
const NAME_HANDOVER = 30;

export const FOLD: LedgerConstants = {
  faceScale: FACE / HERO_FACE,
  nameScale: type.title3.fontSize / type.title1.fontSize,
  gap: TITLE_GAP,
  line: type.title1.lineHeight,
};

type Boxes = Partial<Record<'band' | 'face' | 'name' | 'copy' | 'balance', LayoutRectangle>>;

/** Where the pieces stand and where they go, once all have been measured. */
export const foldOf =
  (top: number, hasBalance: boolean) =>
  ({ band, face, name, copy, balance }: Boxes, bar: TitleLayout): LedgerFoldGeometry | null => {
    if (!band || !face || !name || (hasBalance && !balance)) return null;
    const shown = (hasBalance && balance) || null;
    return ledgerGeometry(
      { band, face, name, copy: copy ?? null, balance: shown, bar, top, row: HEADER_ROW },
      FOLD,
    );
  };

/** The styles of all pieces, from one pose. */
export function useFoldLook(
  geometry: Readonly<{ value: LedgerFoldGeometry | null }>,
  { progress, reduced }: HeaderCollapse,
) {
  const pose = useDerivedValue(
    () => geometry.value && ledgerPose(geometry.value, progress.value, reduced.value, NAME_HANDOVER),
  );
  return {
    ground: useAnimatedStyle(() => ({
      opacity: pose.value?.ground.opacity ?? 1,
      transform: [{ translateY: pose.value?.ground.y ?? 0 }],
    })),
    face: useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.face) : {})),
    name: useAnimatedStyle(() => (pose.value ? pieceStyle(pose.value.name) : {})),
    wrappedName: useAnimatedStyle(() => ({ opacity: pose.value?.nameOpacity ?? 1 })),
    copy: useAnimatedStyle(() => ({ opacity: pose.value?.copyOpacity ?? 0 })),
    // The balance stays where it is while the rising edge wipes it away from below.
    balanceClip: useAnimatedStyle(() => ({
      transform: [{ translateY: -(pose.value?.balance.cut ?? 0) }],
    })),
    balance: useAnimatedStyle(() => ({
      opacity: pose.value?.balance.opacity ?? 1,
      transform: [{ translateY: pose.value?.balance.cut ?? 0 }],
    })),
  };
}
