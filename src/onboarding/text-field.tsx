import type { ReactNode, Ref } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';
import { fieldBox } from '@/first-run/setup-chrome';
import { FAINT, INK } from '@/first-run/story-kit';
import { fonts, isAndroid, MAX_FONT_SCALE } from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';

type TextFieldProps = Omit<TextInputProps, 'style'> & {
  /** What a screen reader says. */
  label: string;
  edge?: string;
  before?: ReactNode;
  after?: ReactNode;
  inputRef?: Ref<TextInput>;
};

/** The text field of the set-up steps. */
export function TextField({ label, edge, before, after, inputRef, autoComplete, ...props }: TextFieldProps) {
  return (
    <View style={fieldBox(edge)}>
      {before}
      <TextInput
        ref={inputRef}
        aria-label={label}
        placeholderTextColor={FAINT}
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        // Browsers have no kind of its own for a new username.
        autoComplete={autoComplete === 'username-new' && !isAndroid ? 'username' : autoComplete}
        {...props}
        style={[styles.input, scaledText(styles.text, MAX_FONT_SCALE)]}
      />
      {after}
    </View>
  );
}

const styles = StyleSheet.create({
  input: { flex: 1, minWidth: 0, paddingVertical: 12, color: INK },
  text: { fontFamily: fonts.semibold, fontWeight: '600', fontSize: 16, lineHeight: 21 },
});
