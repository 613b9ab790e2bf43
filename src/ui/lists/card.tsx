/*
 * Draws a bordered panel with an optional heading above its content, and the hairline that parts
 * the blocks inside it.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { colors, elevation, radius, space } from '../base/tokens';
import { Text } from '../text/text';

/**
 * The keys are also the values that the pad prop accepts, so a new size needs only an entry here.
 */
const PADS = { compact: space[4], standard: space[5], hero: space[6] };

type CardProps = {
  children?: ReactNode;
  title?: string;
  pad?: keyof typeof PADS;
  /**
   * Applied last, so it wins over the panel's own padding, margin, border and elevation.
   */
  style?: StyleProp<ViewStyle>;
};

/** A bordered panel. */
export function Card({ children, title, pad = 'standard', style }: CardProps) {
  return (
    <View
      style={[
        {
          backgroundColor: colors.card,
          borderColor: colors.border,
          borderWidth: 1,
          borderRadius: radius.md,
          padding: PADS[pad] ?? PADS.standard,
          marginBottom: space[3],
        },
        elevation.flat,
        style,
      ]}
    >
      {title && (
        <Text variant="title3" accessibilityRole="header" style={{ marginBottom: space[4] }}>
          {title}
        </Text>
      )}
      {children}
    </View>
  );
}

/** Between the blocks of a card. */
export const CardDivider = () => (
  <View
    style={{
      height: StyleSheet.hairlineWidth,
      marginVertical: space[3],
      backgroundColor: colors.borderStrong,
    }}
  />
);
