import { colors } from '../base/tokens';
import { Text, type TextProps } from './text';

/** What went wrong, right where it did. Screen readers say it at once. */
export const ErrorText = (props: Omit<TextProps, 'variant' | 'color'>) => (
  <Text variant="caption" color={colors.negative} role="alert" aria-live="assertive" {...props} />
);
