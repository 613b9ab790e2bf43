import type { ComponentProps } from 'react';
import type { ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { isAndroid } from '../base/tokens';

/** A drawing that frames only move, turn or fade: it is kept as a picture, and not drawn anew for each. */
export function MovingPicture({ style, ...props }: ComponentProps<typeof Animated.View>) {
  return <Animated.View renderToHardwareTextureAndroid {...props} style={[ownLayer, style]} />;
}

const ownLayer = isAndroid ? null : ({ willChange: 'transform, opacity' } as ViewStyle);
