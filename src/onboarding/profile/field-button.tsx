/*
 * Draws a pressable box that shows a chosen value, or a faint placeholder until there is one, and
 * hands each press to its caller after a light haptic.
 */
import type { ReactNode } from 'react';
import { fieldBox } from '@/first-run/setup-chrome';
import { FAINT, INK, T } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';

type FieldButtonProps = {
  label: string;
  /**
   * Null, undefined and the empty text all count as nothing chosen, and bring the placeholder in
   * its lighter weight and colour.
   */
  value?: string | null;
  placeholder: string;
  before?: ReactNode;
  after: ReactNode;
  onPress: () => void;
};

/** Looks like a field, and opens a sheet. */
export const FieldButton = ({ label, value, placeholder, before, after, onPress }: FieldButtonProps) => (
  <Press
    label={label}
    onPress={() => {
      hapticSelect();
      onPress();
    }}
    style={fieldBox()}
    pressedStyle={{ opacity: 0.7 }}
  >
    {before}
    <T
      size={16}
      line={21}
      weight={value ? '600' : '400'}
      color={value ? INK : FAINT}
      grows
      numberOfLines={useLargeLetters() ? undefined : 1}
      style={{ flex: 1, paddingVertical: 8 }}
    >
      {value || placeholder}
    </T>
    {after}
  </Press>
);
