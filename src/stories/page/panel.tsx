import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { PageContents } from '@/first-run/pager';
import { FixedText } from '@/ui/base/font-scale';

/** The size that the scenes are laid out at; a page shows them larger or smaller. */
export const PANEL_W = 350;
export const PANEL_H = 452;
export const PANEL_RADIUS = 32;

/** Half the size would cover the words on the smallest phones. */
export const SMALLEST_SCALE = 0.38;

/**
 * Something to look at, also where it is drawn with real buttons. The page says what the picture shows, so neither
 * touches nor the keyboard nor screen readers find anything in it.
 */
export const Picture = ({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) => (
  <View style={[style, { pointerEvents: 'none' }]}>
    <PageContents active={false}>
      <FixedText>{children}</FixedText>
    </PageContents>
  </View>
);

/** What a scene is drawn on. */
export const Panel = ({ ground, children }: { ground: string; children: ReactNode }) => (
  <Picture style={[styles.panel, { backgroundColor: ground }]}>{children}</Picture>
);

const styles = StyleSheet.create({
  panel: { width: PANEL_W, height: PANEL_H, borderRadius: PANEL_RADIUS, overflow: 'hidden' },
});
