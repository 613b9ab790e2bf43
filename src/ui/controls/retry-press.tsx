import { useRef, useState } from 'react';
import { ActivityIndicator, type StyleProp, View, type ViewStyle } from 'react-native';
import { MAX_FONT_SCALE } from '../base/font-scale';
import { colors } from '../base/tokens';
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
  const [working, setWorking] = useState(false);
  const running = useRef(false);

  const retry = async () => {
    if (running.current) return;
    const work = onRetry();
    if (!(work instanceof Promise)) return;
    running.current = true;
    setWorking(true);
    await work.catch(() => {});
    running.current = false;
    setWorking(false);
  };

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
