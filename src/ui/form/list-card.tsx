/*
 * Wraps its children in a box with a hairline border and rounded corners.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors, radius, space } from '../base/tokens';

/** The rounded list that rows of people stand in. */
export function ListCard({ children }: { children: ReactNode }) {
  return <View style={styles.card}>{children}</View>;
}

/**
 * The hidden overflow cuts the rows to the rounded corners. It also cuts off what a row draws
 * outside itself, so focus rings must be drawn inwards.
 */
const styles = StyleSheet.create({
  card: {
    marginTop: space[4],
    borderRadius: radius.md,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: colors.border,
    overflow: 'hidden',
  },
});
