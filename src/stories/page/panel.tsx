import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { TightText } from '@/ui/font-scale';

/** The size that the scenes are laid out at; a page shows them larger or smaller. */
export const PANEL_W = 350;
export const PANEL_H = 452;
export const PANEL_RADIUS = 32;

/** What a scene is drawn on. The page says what the picture shows, so screen readers find nothing in it. */
export const Panel = ({ ground, children }: { ground: string; children: ReactNode }) => (
  <View
    aria-hidden
    importantForAccessibility="no-hide-descendants"
    style={[styles.panel, { backgroundColor: ground }]}
  >
    <TightText>{children}</TightText>
  </View>
);

const styles = StyleSheet.create({
  panel: {
    width: PANEL_W,
    height: PANEL_H,
    borderRadius: PANEL_RADIUS,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
});
