import { LinearTransition } from 'react-native-reanimated';
import { duration, easing } from '@/ui';

/** How parts of Home make room for each other. */
export const glide: LinearTransition | undefined = LinearTransition.duration(duration.base).easing(easing);
