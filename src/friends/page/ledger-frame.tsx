import type { ReactNode } from 'react';
import { View, type ViewStyle } from 'react-native';
import { bandFillOf } from '@/shell/tabs/band-rules';
import { avatarSize, colors, PAGE_PAD, radius, space } from '@/ui';

/** What the header, the bar and the corners of the log's sheet stand on. */
export const ledgerGround = () => bandFillOf('index');

export const HERO_FACE = avatarSize.lg;
export const HERO_NAME_GAP = space[3];
export const HERO_BALANCE_GAP = space[3];
/** The face in the folded header, and the gap after it. */
export const FACE = avatarSize.xs + space[1];
export const TITLE_GAP = space[2];

export const LINE_GAP = space[2];
export const LOG_PAD: ViewStyle = { paddingHorizontal: PAGE_PAD, paddingVertical: space[4] };

/** The open header's block, below what stands above it. */
export const heroStyle = (top = 0): ViewStyle => ({
  alignItems: 'center',
  paddingTop: top + space[2],
  paddingHorizontal: PAGE_PAD,
  paddingBottom: space[4],
});

export const ledgerBarStyle = (bottomInset: number): ViewStyle => ({
  // With large letters the banner may reach down to here until the header is folded.
  zIndex: 1,
  paddingHorizontal: PAGE_PAD,
  paddingTop: space[2],
  paddingBottom: Math.max(bottomInset, space[3]),
  backgroundColor: ledgerGround(),
});

const ledgerSheetStyle = (rounded: boolean): ViewStyle => ({
  flex: 1,
  overflow: 'hidden',
  backgroundColor: colors.bg,
  borderBottomLeftRadius: rounded ? radius.lg : 0,
  borderBottomRightRadius: rounded ? radius.lg : 0,
});

/** The sheet that the log lies on; above a bar its lower corners are round. */
export const LedgerBottom = ({ rounded, children }: { rounded: boolean; children: ReactNode }) => (
  <View style={{ flex: 1, backgroundColor: ledgerGround() }}>
    <View style={ledgerSheetStyle(rounded)}>{children}</View>
  </View>
);
