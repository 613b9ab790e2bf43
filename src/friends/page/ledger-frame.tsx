import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { bandFillOf } from '@/shell/tabs/band-rules';
import { avatarSize, colors, PAGE_PAD, radius, space } from '@/ui';

/** What the header, the bar and the corners of the log's sheet stand on. */
export const LEDGER_GROUND = bandFillOf('index');

export const HERO_FACE = avatarSize.lg;
export const HERO_GAP = space[3];
/** The face in the folded header. */
export const BAR_FACE = avatarSize.xs + space[1];

export const LINE_GAP = space[2];
export const LOG_PAD: ViewStyle = { paddingHorizontal: PAGE_PAD, paddingVertical: space[4] };

/** The open header's block, below what stands above it. */
export const heroFrame = (top = 0): ViewStyle => ({
  alignItems: 'center',
  paddingTop: top + space[2],
  paddingHorizontal: PAGE_PAD,
  paddingBottom: space[4],
});

export const barFrame = (bottomInset: number): ViewStyle => ({
  paddingHorizontal: PAGE_PAD,
  paddingTop: space[2],
  paddingBottom: Math.max(bottomInset, space[3]),
  backgroundColor: LEDGER_GROUND,
});

/** The sheet that the log lies on; above a bar its lower corners are round. */
export const LogSheet = ({ rounded, children }: { rounded: boolean; children: ReactNode }) => (
  <View style={{ flex: 1, backgroundColor: LEDGER_GROUND }}>
    <View style={[styles.sheet, rounded && styles.rounded]}>{children}</View>
  </View>
);

const styles = StyleSheet.create({
  sheet: { flex: 1, overflow: 'hidden', backgroundColor: colors.bg },
  rounded: { borderBottomLeftRadius: radius.lg, borderBottomRightRadius: radius.lg },
});
