import type { Ref } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { currencySymbol } from '@/money/money';
import { AskLine } from '@/receipts/parts';
import { colors, MAX_FONT_SCALE_TIGHT, money, radius, Skeleton, space, Text } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { scaledText, textScale } from '@/ui/base/scaled-text';
import { usePriceTyping } from '@/ui/form/use-price-typing';
import { barHeight } from './bar-height';

type AmountWellProps = {
  /** As typed. */
  value: string;
  onChangeText: (text: string) => void;
  currency: string;
  inputRef?: Ref<TextInput>;
  /** The ground. */
  panel: string;
  /** Caret and selection. */
  tone: string;
  /** A photo has filled it in. */
  fromPhoto?: boolean;
  /** A photo is being read. */
  reading?: boolean;
  /** The photo told no amount. */
  ask?: boolean;
  /** Saving was tried without one. */
  missing?: boolean;
  autoFocus?: boolean;
  editable?: boolean;
};

/** Longer amounts are drawn smaller, so that they are whole on a small phone. */
const FULL_SIZE_CHARACTERS = 9;

/** Where an amount is typed, large. */
export function AmountWell({
  value,
  onChangeText,
  currency,
  inputRef,
  panel,
  tone,
  fromPhoto = false,
  reading = false,
  ask = false,
  missing = false,
  autoFocus = false,
  editable = true,
}: AmountWellProps) {
  const onTyped = usePriceTyping(value, onChangeText);
  const waiting = reading && value === '';
  const asked = ask ? 'Couldn’t read the amount. Type it in.' : missing ? 'Type the amount.' : null;
  const letters = Math.min(textScale(), MAX_FONT_SCALE_TIGHT);
  const scale = Math.min(1, FULL_SIZE_CHARACTERS / (value.length * letters));
  const figure = { ...money.display, fontSize: money.display.fontSize * scale };
  const parts = fromPhoto ? /^(\d+)(\.\d+)?$/.exec(value.trim()) : null;
  return (
    <View style={[styles.panel, { backgroundColor: panel }]}>
      <View style={styles.head}>
        <Text variant="micro" color={colors.onNavyMuted}>
          How much?
        </Text>
        <View style={fromPhoto && styles.pill}>
          <Text
            variant="micro"
            color={fromPhoto ? colors.onNavy : colors.onNavyMuted}
            maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
            style={{ textTransform: 'none' }}
          >
            {fromPhoto ? `From photo · ${currency}` : currency}
          </Text>
        </View>
      </View>
      <View style={styles.line}>
        <Text
          aria-hidden
          variant="title1"
          color={colors.onNavyMuted}
          maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        >
          {currencySymbol(currency)}
        </Text>
        <View style={{ flex: 1, justifyContent: 'center' }}>
          <TextInput
            ref={inputRef}
            value={value}
            editable={editable}
            onChangeText={onTyped}
            autoFocus={autoFocus}
            keyboardType="decimal-pad"
            returnKeyType="done"
            placeholder={waiting ? '' : '0.00'}
            placeholderTextColor={colors.onNavyMuted}
            aria-label={`Amount in ${currency}`}
            cursorColor={tone}
            selectionColor={tone}
            maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
            style={[
              scaledText(figure, MAX_FONT_SCALE_TIGHT),
              styles.input,
              { color: parts ? 'transparent' : colors.onNavy },
            ]}
          />
          {parts && (
            <View aria-hidden style={styles.overlay}>
              <Text
                numberOfLines={1}
                maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
                color={colors.onNavy}
                style={figure}
              >
                {parts[1]}
                <Text color={colors.onNavyMuted} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT} style={figure}>
                  {parts[2]}
                </Text>
              </Text>
            </View>
          )}
          {waiting && (
            <View style={styles.overlay}>
              <Skeleton
                width={132}
                height={barHeight('display')}
                radius={Math.round(barHeight('display') * 0.375)}
                ink={alpha(colors.onInk, 0.24)}
              />
            </View>
          )}
        </View>
      </View>
      {asked && <AskLine onDark>{asked}</AskLine>}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { padding: space[5], borderRadius: radius.md, gap: space[2] },
  head: {
    flexDirection: 'row',
    // Large letters leave no room for both side by side.
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 24,
  },
  pill: {
    paddingHorizontal: space[2],
    paddingVertical: space[1],
    borderRadius: radius.full,
    backgroundColor: alpha(colors.onInk, 0.14),
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: space[2] },
  input: { minWidth: 0, width: '100%', height: 56, paddingVertical: 0, paddingHorizontal: 0 },
  overlay: { ...StyleSheet.absoluteFill, justifyContent: 'center', pointerEvents: 'none' },
});
