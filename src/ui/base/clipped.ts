import type { ViewStyle } from 'react-native';
import { isAndroid } from './tokens';

/**
 * For a page with parts outside its bounds. A browser would move what is merely hidden to show the part that has the
 * focus, and leave the page crooked.
 */
export const clipped = { overflow: isAndroid ? 'hidden' : 'clip' } as ViewStyle;
