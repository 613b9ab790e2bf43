import { FadeOut, LinearTransition } from 'react-native-reanimated';
import { duration, easing } from './motion';

/** How parts of a page make room for each other. */
export const glide: LinearTransition | undefined = LinearTransition.duration(duration.base).easing(easing);

/** How something goes whose place others take. */
export const fadeAway: FadeOut | undefined = FadeOut.duration(duration.fast);
