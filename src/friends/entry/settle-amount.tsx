/*
 * Draws the amount section of a payment: the choice between the whole balance and a part, the
 * figure, and for a part a field with step buttons. It keeps no state of its own. Each press or
 * keystroke goes through change into the form held by usePersonalEntry, and the new form comes
 * back as props. Typed text is stored as it is, while the step buttons and leaving the field store
 * an amount worked out against the balance.
 */
import { View } from 'react-native';
import { clampPart } from '@/money/iou';
import { formatCents } from '@/money/money';
import { typedCents } from '@/money/per-person-amounts';
import { Button, Chip, colors, Money, money, Row, SkeletonLine, space, Text } from '@/ui';
import { PriceField } from '@/ui/form';
import { allowedPart, amountOrBlank, halfOf } from './entry-form';
import type { PersonalEntry } from './use-personal-entry';

const STEP_CENTS = 500;
const stepStyle = { paddingHorizontal: space[4] };

/** How much of the balance a payment covers. */
export function SettleAmount({
  entry: { form, change, balanceCents, entry, people },
}: {
  entry: PersonalEntry;
}) {
  // Choosing the whole leaves amount in the form, so going back to a part brings the earlier
  // figure back; half the balance is filled in just when amount is empty.
  const { part, amount } = form;
  // The balance is signed, but the display needs its size: -1200 gives 1200, and the hint then
  // offers up to 1199 cents, because a part has to stay below the whole.
  const owed = Math.abs(balanceCents);
  // Leaving the field rewrites the text to this value if it is above zero; otherwise the text
  // stays as typed.
  const allowed = allowedPart(amount, balanceCents);
  // Steps count from allowed, not from the raw text. With 700 allowed, the plus button hands 1200
  // to clampPart together with the balance.
  const step = (cents: number) => change({ amount: amountOrBlank(clampPart(allowed + cents, balanceCents)) });
  return (
    <View style={{ alignItems: 'center', gap: space[4] }}>
      <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
        Recording a payment. Hovi doesn’t move money.
      </Text>
      <Row style={{ gap: space[2] }}>
        <Chip label="All of it" selected={!part} onPress={() => change({ part: false })} />
        <Chip
          label="Part of it"
          selected={part}
          onPress={() => change({ part: true, amount: amount || halfOf(balanceCents) })}
        />
      </Row>
      {part || people.loaded ? (
        <Money
          cents={part ? typedCents(amount) : owed}
          variant="display"
          animate={!part}
          numberOfLines={1}
          adjustsFontSizeToFit
          style={{ alignSelf: 'stretch', textAlign: 'center' }}
        />
      ) : (
        <SkeletonLine width={160} height={money.display.lineHeight} />
      )}
      {part && !entry.cents && people.loaded && (
        <Text variant="caption" color={colors.textMuted} aria-live="polite" style={{ textAlign: 'center' }}>
          Up to {formatCents(owed - 1)} — All of it covers the rest
        </Text>
      )}
      {part && (
        <Row style={{ gap: space[2] }}>
          <Button
            title="− $5"
            variant="secondary"
            small
            style={stepStyle}
            onPress={() => step(-STEP_CENTS)}
          />
          <PriceField
            value={amount}
            onChangeText={(text) => change({ amount: text })}
            onBlur={() => allowed > 0 && change({ amount: amountOrBlank(allowed) })}
            surface={colors.sunk}
            width={112}
          />
          <Button title="+ $5" variant="secondary" small style={stepStyle} onPress={() => step(STEP_CENTS)} />
        </Row>
      )}
    </View>
  );
}
