import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
} from 'react-native';
import { Button, Chip, colors, control, MAX_FONT_SCALE, Row, radius, space, Text, type } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { scaledText } from '@/ui/base/scaled-text';
import { PriceField } from '@/ui/form';
import { isCountable, lacksName } from './edit-line';
import type { ReceiptLine } from './receipt-line';
import type { ReceiptLinesState } from './use-receipt-lines';

const MAX_QUANTITY_DIGITS = 4;

type EditPanelProps = {
  line: ReceiptLine;
  lines: ReceiptLinesState;
  currency?: string;
  /** No line can take anything off the bill. */
  noDiscounts?: boolean;
};

/** The fields in place of a line while it is corrected or typed in. */
export function EditPanel({ line, lines, currency, noDiscounts }: EditPanelProps) {
  /** Beside each other the fields would show one or two letters. */
  const stacked = useLargeLetters();
  return (
    <>
      <Row style={{ justifyContent: 'space-between', gap: space[2] }}>
        <Text variant="micro" color={colors.textMuted}>
          {line.added ? 'New item' : 'Fix this item'}
        </Text>
        {(!noDiscounts || lines.editIsDiscount) && (
          <Chip
            label="Discount"
            selected={lines.editIsDiscount}
            onPress={() => lines.setEditIsDiscount(!lines.editIsDiscount)}
            tone={{ bg: colors.card, ink: colors.textMuted }}
          />
        )}
      </Row>
      <Row style={[{ gap: space[2] }, stacked && { flexDirection: 'column', alignItems: 'stretch' }]}>
        {isCountable(line) && !lines.editIsDiscount && (
          <Field
            label="Quantity"
            placeholder="Qty"
            keyboardType="number-pad"
            value={lines.editQty}
            onChangeText={(text) => lines.setEditQty(text.replace(/\D/g, '').slice(0, MAX_QUANTITY_DIGITS))}
            style={!stacked && { width: 56, textAlign: 'center' }}
          />
        )}
        <Field
          label="Item"
          placeholder="What is it?"
          autoFocus
          value={lines.editName}
          onChangeText={lines.setEditName}
          onSubmitEditing={lines.commitEdit}
          style={!stacked && { flex: 1, minWidth: 0 }}
        />
        <PriceField
          value={lines.editPrice}
          onChangeText={lines.setEditPrice}
          surface={colors.card}
          width={96}
          currency={currency}
          isNegative={lines.editIsDiscount}
        />
      </Row>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
        <Button
          title="Done"
          small
          disabled={lacksName(line, { name: lines.editName, price: lines.editPrice })}
          onPress={lines.commitEdit}
        />
        <Button title="Cancel" small variant="ghost" onPress={lines.cancelEdit} />
      </View>
    </>
  );
}

type FieldProps = TextInputProps & { label: string; style: StyleProp<TextStyle> };

const Field = ({ label, style, ...props }: FieldProps) => (
  <TextInput
    aria-label={label}
    placeholderTextColor={colors.textFaint}
    maxFontSizeMultiplier={MAX_FONT_SCALE}
    {...props}
    style={[scaledText(type.body, MAX_FONT_SCALE), styles.field, style]}
  />
);

const styles = StyleSheet.create({
  field: {
    minHeight: control.buttonSm,
    paddingVertical: 0,
    paddingHorizontal: space[2],
    borderRadius: radius.sm,
    backgroundColor: colors.card,
    color: colors.text,
  },
});
