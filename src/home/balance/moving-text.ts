import Animated from 'react-native-reanimated';
import { PlatformText } from '@/ui/text/platform-text';

/** A text whose colour or place moves. */
export const MovingText = Animated.createAnimatedComponent(PlatformText);
