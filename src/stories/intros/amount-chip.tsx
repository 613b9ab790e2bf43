/*
 * Draws a small floating pill with a face, a caption and an amount of money, for use in a story
 * scene. One `on` flag drives both its appearance and the counting of its figure.
 */
import { StyleSheet, View, type ViewStyle } from 'react-native';
import {
  Appear,
  castShadow,
  Face,
  type FaceKey,
  MoneyFigure,
  MUTED,
  T,
  useCount,
  WHITE,
} from '@/first-run/story-kit';

type AmountChipProps = {
  who: FaceKey;
  text: string;
  cents: number;
  on: boolean;
  /** Its tilt in degrees. */
  rotate: number;
  /**
   * Merged after the chip's own style, so it sets the position of the absolutely placed chip and
   * wins over the defaults where both set a property.
   */
  place: ViewStyle;
};

/** A person with what they owe or paid; the amount counts up as the chip appears. */
export function AmountChip({ who, text, cents, on, rotate, place }: AmountChipProps) {
  // The target comes first and the starting value second: the figure runs from 0 to `cents`.
  const counted = useCount(cents, 0, on);
  return (
    <Appear on={on} rotate={rotate} style={[styles.chip, place]}>
      <Face who={who} size={38} />
      <View>
        <T size={12} line={16} color={MUTED}>
          {text}
        </T>
        <MoneyFigure cents={counted} size={15} line={20} faint="none" />
      </View>
    </Appear>
  );
}

const styles = StyleSheet.create({
  chip: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 6,
    paddingRight: 16,
    borderRadius: 999,
    backgroundColor: WHITE,
    ...castShadow(0.18, 12, 8),
  },
});
