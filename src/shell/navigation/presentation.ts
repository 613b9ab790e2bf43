import type { NativeStackNavigationOptions } from 'expo-router';
import { colors, radius } from '@/ui';

/** How the root stack shows a screen. */
export type Presentation = NativeStackNavigationOptions;

export const STACK_DEFAULTS: Presentation = {
  headerShown: false,
  contentStyle: { backgroundColor: colors.bg },
  animation: 'none',
  gestureEnabled: true,
};

export const PUSH_SCREEN: Presentation = { animation: 'slide_from_right' };

const sheet: Presentation = {
  presentation: 'formSheet',
  animation: 'slide_from_bottom',
  sheetInitialDetentIndex: 0,
  sheetCornerRadius: radius.lg,
};

/** As high as its content. */
export const COMPACT_SHEET: Presentation = { ...sheet, sheetAllowedDetents: 'fitToContents' };
export const FULL_SHEET: Presentation = { ...sheet, sheetAllowedDetents: [1] };
export const TALL_SHEET = risingSheet(0.58);
export const SHEET_75 = risingSheet(0.75);
export const SHEET_50 = risingSheet(0.5);

/** Opens at a part of the screen's height; a drag or a scroll takes it up to the whole. */
function risingSheet(part: number): Presentation {
  return { ...sheet, sheetAllowedDetents: [part, 1] };
}
