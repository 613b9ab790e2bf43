import { useRef, useState } from 'react';
import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { currencySymbol } from '@/money/money';
import { colors, MAX_FONT_SCALE_TIGHT, money } from '@/ui';
import { scaledText } from '@/ui/base/scaled-text';
import { usePriceTyping } from '@/ui/form/use-price-typing';
import { PlatformText } from '@/ui/text/platform-text';

type AmountFieldProps = {
  /** As typed. */
  value: string;
  onChangeText: (text: string) => void;
  color: string;
  autoFocus?: boolean;
};

const LOOK = money.display;
const PLACEHOLDER = '0';
const CURSOR_ROOM = 8;

/** A large amount in the middle of its line, which becomes smaller as a whole when it grows too long. */
export function AmountField({ value, onChangeText, color, autoFocus }: AmountFieldProps) {
  const input = useRef<TextInput>(null);
  const onTyped = usePriceTyping(value, onChangeText);
  const [room, setRoom] = useState(0);
  const [natural, setNatural] = useState(0);
  const shown = value || PLACEHOLDER;
  const ghosts = ghostDecimals(shown);
  const needed = natural ? natural + CURSOR_ROOM : 0;
  const scale = room && needed > room ? room / needed : 1;

  return (
    <Pressable
      accessible={false}
      tabIndex={-1}
      onPress={() => input.current?.focus()}
      onLayout={(event) => setRoom(event.nativeEvent.layout.width)}
      style={styles.field}
    >
      <View
        aria-hidden
        onLayout={(event) => setNatural(event.nativeEvent.layout.width)}
        style={[styles.row, styles.measure]}
      >
        <Figure text={`${SYMBOL}${shown}${ghosts}`} color={colors.text} />
      </View>
      <View style={[styles.row, scale < 1 && { width: needed, transform: [{ scale }] }]}>
        <Figure text={SYMBOL} color={colors.textFaint} />
        <View>
          <View style={{ marginRight: CURSOR_ROOM, opacity: 0 }}>
            <Figure text={shown} color={colors.text} />
          </View>
          <TextInput
            ref={input}
            aria-label="Amount"
            value={value}
            onChangeText={onTyped}
            autoFocus={autoFocus}
            keyboardType="decimal-pad"
            placeholder={PLACEHOLDER}
            placeholderTextColor={colors.textFaint}
            cursorColor={colors.text}
            selectionColor={colors.text}
            maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
            style={[scaledText(LOOK, MAX_FONT_SCALE_TIGHT), styles.input, { color }]}
          />
        </View>
        {ghosts !== '' && (
          <View style={{ marginLeft: 2 - CURSOR_ROOM }}>
            <Figure text={ghosts} color={colors.textFaint} />
          </View>
        )}
      </View>
    </Pressable>
  );
}

const SYMBOL = currencySymbol('AUD');

/** The zeros that the decimals still lack. */
function ghostDecimals(text: string): string {
  const point = text.indexOf('.');
  return point < 0 ? '' : '0'.repeat(Math.max(0, 2 - (text.length - point - 1)));
}

const Figure = ({ text, color }: { text: string; color: string }) => (
  <PlatformText
    aria-hidden
    numberOfLines={1}
    maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
    style={[LOOK, { color }]}
  >
    {text}
  </PlatformText>
);

const styles = StyleSheet.create({
  field: { alignSelf: 'stretch', alignItems: 'center', overflow: 'hidden' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  measure: { position: 'absolute', left: 0, top: 0, opacity: 0, pointerEvents: 'none' },
  input: { ...StyleSheet.absoluteFill, padding: 0, borderWidth: 0, outlineWidth: 0, minWidth: 0 },
});
