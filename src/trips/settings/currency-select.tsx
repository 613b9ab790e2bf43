/*
 * Lets the user pick a currency from a sheet that a field-like button opens. The chosen code
 * belongs to the caller, and only whether the sheet is open is kept here. Button and rows both
 * show the code with its symbol beside it.
 */
import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { currencySymbol } from '@/money/money';
import { colors, control, iconSize, Row, radius, rowRipple, Sheet, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { TRIP_CURRENCIES } from '../model/trip-rules';

type CurrencySelectProps = {
  value: string;
  onChange: (code: string) => void;
  style?: StyleProp<ViewStyle>;
};

/** Nothing for currencies whose code is all there is. */
const symbolOf = (code: string) => {
  const symbol = currencySymbol(code);
  // With the empty string a row doesn't read the same letters twice, and the trim in its label
  // drops the space that is left over.
  return symbol === code ? '' : symbol;
};

/** The currency that a trip counts in. One that is none of the usual is offered as long as it is chosen. */
export function CurrencySelect({ value, onChange, style }: CurrencySelectProps) {
  const [open, setOpen] = useState(false);
  // Widened to plain strings, so that includes takes any code, also one from outside the list.
  const usual: readonly string[] = TRIP_CURRENCIES;
  // With A and B as the usual ones and a value of C, the list is C, A, B; once A is picked, C is
  // gone from it. Testing first keeps a usual code from being listed twice, which would also give
  // two rows the same React key.
  const codes = usual.includes(value) ? usual : [value, ...usual];
  return (
    <>
      <Press
        label={`Currency, ${value}`}
        aria-expanded={open}
        onPress={() => setOpen(!open)}
        style={[
          {
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[2],
            minHeight: control.input,
            paddingHorizontal: space[4],
            borderRadius: radius.md,
            backgroundColor: colors.sunk,
          },
          style,
        ]}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Text variant="bodyStrong" style={{ flex: 1 }}>
          {value}
        </Text>
        <Text color={colors.textMuted}>{symbolOf(value)}</Text>
        <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.sm} color={colors.textMuted} />
      </Press>
      <Sheet visible={open} title="Currency" onClose={() => setOpen(false)}>
        <View role="radiogroup" aria-label="Currency">
          {codes.map((code) => (
            <Press
              key={code}
              role="radio"
              label={`${code} ${symbolOf(code)}`.trim()}
              selected={code === value}
              ripple={rowRipple}
              onPress={() => {
                // Closing doesn't depend on the choice: pressing the marked row just shuts the
                // sheet, and onChange hears only of a code that differs.
                setOpen(false);
                if (code !== value) onChange(code);
              }}
              pressedStyle={{ opacity: 0.6 }}
            >
              <Row style={{ gap: space[3], minHeight: control.target }}>
                <Text variant="bodyMedium" style={{ width: 48 }}>
                  {code}
                </Text>
                <Text color={colors.textMuted} style={{ flex: 1 }}>
                  {symbolOf(code)}
                </Text>
                {code === value && <Icon name="checkmark" size={iconSize.md} color={colors.text} />}
              </Row>
            </Press>
          ))}
        </View>
      </Sheet>
    </>
  );
}
