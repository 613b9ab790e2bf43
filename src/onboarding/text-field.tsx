import type { ReactNode, Ref } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';
import { MAX_FONT_SCALE } from '@/ui/font-scale';
import { scaledText } from '@/ui/scaled-text';
import { fonts, isAndroid } from '@/ui/tokens';
import { fieldBox } from '@/welcome/setup-chrome';
import { FAINT, INK } from '@/welcome/story-kit';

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
