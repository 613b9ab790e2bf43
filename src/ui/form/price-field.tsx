import { StyleSheet, TextInput, View } from 'react-native';
import { moneySign } from '@/money/money';
import { MAX_FONT_SCALE_TIGHT } from '../base/font-scale';
import { scaledText } from '../base/scaled-text';
import { colors, control, radius, space, tabular, type } from '../base/tokens';
import { Text } from '../text/text';
import { usePriceTyping } from './use-price-typing';

type PriceFieldProps = {
  value: string;
  /** Called only with texts that are a price or on the way to one. */
  onChangeText: (text: string) => void;
  /** Its ground, to stand out from what is around it. */
  surface: string;
  /** For amounts like 999.99; longer ones make it wider. */
  width: number;
  /** What a screen reader says. */
  label?: string;
  /** Whose sign stands before the figure. */
  currency?: string;
  /** Whether a minus stands before the figure. When given, one that is typed is passed on with the text. */
  isNegative?: boolean;
  onBlur?: () => void;
  autoFocus?: boolean;
};

const DIGIT_WIDTH = 10;

/** A small field for an amount of money. */
export function PriceField({
  value,
  onChangeText,
  surface,
  width,
  label = 'Price',
  currency,
  isNegative,
  onBlur,
  autoFocus,
}: PriceFieldProps) {
  const onTyped = usePriceTyping(value, onChangeText, isNegative !== undefined);
  const sign = (isNegative ? '−' : '') + moneySign(currency);
  const more = Math.max(0, sign.length + value.length - '$999.99'.length);
  return (
    <View style={[styles.box, { width: width + more * DIGIT_WIDTH, backgroundColor: surface }]}>
      <Text aria-hidden color={colors.textMuted} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
        {sign}
      </Text>
      <TextInput
        value={value}
        onChangeText={onTyped}
        onBlur={onBlur}
        autoFocus={autoFocus}
        selectTextOnFocus
        keyboardType="decimal-pad"
        placeholder="0.00"
        placeholderTextColor={colors.textFaint}
        aria-label={label}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={[scaledText(type.body, MAX_FONT_SCALE_TIGHT), tabular, styles.input]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[1],
    height: control.buttonSm,
    paddingHorizontal: space[3],
    borderRadius: radius.sm,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: control.buttonSm,
    paddingVertical: 0,
    textAlign: 'right',
    color: colors.text,
  },
});
