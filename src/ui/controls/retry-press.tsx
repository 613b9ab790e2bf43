/*
 * Runs the caller's retry through `useOneAtATime` and shows its busy state in place of the word.
 * Failures end here: the caller has to show them by its own state.
 */
import { ActivityIndicator, type StyleProp, View, type ViewStyle } from 'react-native';
import { MAX_FONT_SCALE } from '../base/font-scale';
import { colors } from '../base/tokens';
import { useOneAtATime } from '../base/use-one-at-a-time';
import { Text, type TextProps } from '../text/text';
import { Press } from './press';

type RetryPressProps = {
  /** While a promise that it answers is open, a circle turns, and further presses change nothing. */
  onRetry: () => unknown;
  variant: TextProps['variant'];
  reach: number;
  style?: StyleProp<ViewStyle>;
};

/** "Retry" in a notice that something failed. */
export function RetryPress({ onRetry, variant, reach, style }: RetryPressProps) {
  const { busy: working, oneAtATime } = useOneAtATime();
  // The async wrapper turns a plain throw from `onRetry` into a rejection too, so the one catch
  // covers both and no rejection is left unhandled.
  const retry = () => oneAtATime(async () => onRetry()).catch(() => {});

  // While busy, the word is only made transparent: it still gives the press its size, and the
  // circle lies over it.
  return (
    <Press label="Retry" busy={working} onPress={() => void retry()} reach={reach} style={style}>
      <Text
        variant={variant}
        color={colors.negative}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={{ opacity: working ? 0 : 1 }}
      >
        Retry
      </Text>
      {working && (
        <View style={{ position: 'absolute', inset: 0, justifyContent: 'center' }}>
          <ActivityIndicator size="small" color={colors.negative} />
        </View>
      )}
    </Press>
  );
}
