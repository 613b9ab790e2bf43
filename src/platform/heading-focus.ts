import type { Ref } from 'react';
import type { Text } from 'react-native';

/** For the heading of a step that takes the place of another on the same page. Phones move the focus themselves. */
export const useHeadingFocus = (): Ref<Text> | undefined => undefined;
