/*
 * Draws one entry of the rail, a title or the brand's mark with an optional badge, as a single
 * pressable tab. Its opacity hangs on the shared swipe position, so it changes during a swipe
 * without a render. Layout goes the other way: the outer and inner views report their places
 * through `onMeasure`, and from these the rail finds the label's middle.
 */
import { type LayoutChangeEvent, View } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';
import { captionMedium, colors, MAX_FONT_SCALE, MAX_FONT_SCALE_TIGHT, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import type { LabelMeasure } from './rail-rules';
import { useOnBandText } from './section-band';

const BRAND_MARK = 24;
/** Enough to be read on the band. */
const INACTIVE = 0.46;
/**
 * The title may grow with the user's font size only until its line is as tall as the mark, so
 * titles and mark keep one row height. A line height of 16, for example, would give a limit of
 * 1.5, unless MAX_FONT_SCALE is lower.
 */
const TITLE_SCALE = Math.min(MAX_FONT_SCALE, BRAND_MARK / captionMedium.lineHeight);

type RailLabelProps = {
  title: string;
  /** The brand's mark stands in for the title. */
  brand: boolean;
  badge: string | null;
  selected: boolean;
  index: number;
  count: number;
  position: SharedValue<number>;
  onPress: () => void;
  onFocus: () => void;
  onBlur: () => void;
  /**
   * Called with one part at a time, `x` from the outer view and the glyph's place from the inner
   * one. The receiver has to merge them and must not count on their order.
   */
  onMeasure: (part: Partial<LabelMeasure>) => void;
};

export function RailLabel({
  title,
  brand,
  badge,
  selected,
  index,
  count,
  position,
  onPress,
  onFocus,
  onBlur,
  onMeasure,
}: RailLabelProps) {
  const ink = useOnBandText();
  // At its own index a label is fully opaque, and one page away it is down to 0.46: at position
  // 1.5, labels 1 and 2 both stand at 0.73. The clamp keeps labels further off at 0.46.
  const fade = useAnimatedStyle(() => ({
    opacity:
      count < 2
        ? 1
        : interpolate(
            position.value,
            [index - 1, index, index + 1],
            [INACTIVE, 1, INACTIVE],
            Extrapolation.CLAMP,
          ),
  }));
  // The badge lies outside the measured view, so the middle is that of the title or mark alone.
  // `glyphX` counts from the outer view's edge and has to be added to `x`.
  const measureGlyph = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    onMeasure({ glyphX: layout.x, glyphWidth: layout.width });

  return (
    <Press
      role="tab"
      label={badge ? `${title}, ${badge} unread` : title}
      selected={selected}
      reach={{ vertical: 8 }}
      onPress={onPress}
      onFocus={onFocus}
      onBlur={onBlur}
      onLayout={({ nativeEvent: { layout } }) => onMeasure({ x: layout.x })}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        flexShrink: 0,
        paddingHorizontal: space[3],
        paddingVertical: 7,
      }}
    >
      <Animated.View onLayout={measureGlyph} style={fade}>
        {brand ? (
          <View
            style={{
              width: BRAND_MARK,
              height: BRAND_MARK,
              borderRadius: radius.full,
              backgroundColor: colors.accent,
              alignItems: 'center',
              justifyContent: 'center',
            }}
          >
            <HoviIcon name="hovi-brand" size={15} color={colors.onAccent} active />
          </View>
        ) : (
          <Animated.Text maxFontSizeMultiplier={TITLE_SCALE} style={[captionMedium, ink]}>
            {title}
          </Animated.Text>
        )}
      </Animated.View>
      {badge && <Badge text={badge} />}
    </Press>
  );
}

function Badge({ text }: { text: string }) {
  return (
    <View
      style={{
        minWidth: 16,
        height: 16,
        marginLeft: 3,
        paddingHorizontal: 4,
        borderRadius: radius.full,
        backgroundColor: colors.accent,
        alignItems: 'center',
        justifyContent: 'center',
        transform: [{ translateY: -8 }],
      }}
    >
      <Text variant="micro" color={colors.onAccent} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
        {text}
      </Text>
    </View>
  );
}
