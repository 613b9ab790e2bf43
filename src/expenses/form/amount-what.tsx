import { View } from 'react-native';
import { colors, space } from '@/ui/tokens';
import { AmountWell } from './amount-well';
import type { ExpenseFormState } from './use-expense-form';
import { WhatField } from './what-field';

type AmountWhatProps = { form: ExpenseFormState; autoFocus: boolean };

/** How much it was, and for what. */
export function AmountWhat({ form, autoFocus }: AmountWhatProps) {
  const { fields, group, isTrip, rights } = form;
  const { triedSave, totalCents, description, fromPhoto } = fields;
  const tone = isTrip ? colors.tripAccent : colors.accent;

  const changeDescription = (text: string) => {
    fields.setDescription(text);
    fields.setFromPhoto((marks) => ({ ...marks, description: false }));
  };

  return (
    <View style={{ gap: space[3], pointerEvents: rights.lockedRest ? 'none' : 'auto' }}>
      <AmountWell
        value={fields.amount}
        onChangeText={(text) => {
          fields.setAmount(text);
          fields.setFromPhoto((marks) => ({ ...marks, amount: false }));
        }}
        currency={group.currency}
        inputRef={fields.amountRef}
        panel={isTrip ? colors.tripDeep : colors.navy}
        tone={tone}
        fromPhoto={fromPhoto.amount}
        missing={triedSave && totalCents === 0}
        autoFocus={autoFocus}
      />
      <WhatField
        value={description}
        onChangeText={changeDescription}
        inputRef={fields.descriptionRef}
        placeholder="What was it? e.g. Woolies groceries"
        tone={tone}
        fromPhoto={fromPhoto.description}
        missing={triedSave && !description.trim()}
        maxLength={120}
      />
    </View>
  );
}
