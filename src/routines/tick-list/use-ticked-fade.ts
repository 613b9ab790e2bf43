import { useAnimatedStyle } from 'react-native-reanimated';
import { useOnOff } from '@/ui/base/use-on-off';

/** The style of a row's text, which steps back once the row is done. */
export function useTickedFade(done: boolean) {
  const fade = useOnOff(done);
  return useAnimatedStyle(() => ({ opacity: 1 - 0.45 * fade.value }));
}
