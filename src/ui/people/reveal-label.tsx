/*
 * Opens and closes a label by animating its width. A width can't animate towards an unknown size,
 * so an invisible copy of the text is laid out first and its measured width stored. The visible
 * text sits in a clipping box that grows to that width as the progress runs.
 */
import { View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { Row } from '../base/row';
import { labelMax, space } from '../base/tokens';
import { useOnOff } from '../base/use-on-off';
import { Text } from '../text/text';

type RevealLabelProps = { open: boolean; text: string; color: string };

/** A text that slides out from behind what stands before it. */
export function RevealLabel({ open, text, color }: RevealLabelProps) {
  const progress = useOnOff(open);
  const width = useSharedValue(0);

  // With a stored width of 50, half the progress gives 25.
  const sliding = useAnimatedStyle(() => ({
    width: width.value * progress.value,
    opacity: progress.value,
  }));
  // The text keeps its full width while the box around it grows, so it is uncovered and not cut
  // short anew at every step. Before the first measurement the stored width is 0, hence the floor.
  const whole = useAnimatedStyle(() => ({ width: Math.max(0, width.value - space[2]) }));

  return (
    <View>
      {/* Tells how wide the text wants to be. */}
      <View aria-hidden style={copy}>
        <Row style={{ width: labelMax }}>
          <Text
            variant="caption"
            numberOfLines={1}
            onLayout={({ nativeEvent }) => {
              // Rounded up so that a fraction of a point doesn't cut the text; the added space is
              // the margin that the inner box takes off again.
              width.value = Math.min(Math.ceil(nativeEvent.layout.width), labelMax) + space[2];
            }}
          >
            {text}
          </Text>
        </Row>
      </View>
      <Animated.View style={[clip, sliding]}>
        <Animated.View style={[{ marginLeft: space[2] }, whole]}>
          <Text variant="caption" color={color} numberOfLines={1}>
            {text}
          </Text>
        </Animated.View>
      </Animated.View>
    </View>
  );
}

/** Without a width of its own it makes no room to scroll into. */
const copy: ViewStyle = {
  position: 'absolute',
  width: 0,
  overflow: 'hidden',
  opacity: 0,
  pointerEvents: 'none',
};
const clip: ViewStyle = { flexDirection: 'row', overflow: 'hidden' };
