import type { LinearTransition } from 'react-native-reanimated';
import { glide as shared } from '@/ui/base/motion';

/** How parts of Home make room for each other. */
export const glide: LinearTransition | undefined = shared;
