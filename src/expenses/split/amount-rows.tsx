import { StyleSheet, View } from 'react-native';
import { sliderLimit } from '@/money/amount-table';
import { amountText, formatCents } from '@/money/money';
import type { TypedAmount } from '@/money/per-person-amounts';
import { Avatar, Card, colors, control, iconSize, Money, pressedOpacity, space, Text } from '@/ui';
import { shortNameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { NameLine, PriceField } from '@/ui/form';
import { Icon } from '@/ui/icons/icon';
import { AmountSlider } from './amount-slider';

type AmountPerson = { key: string; name: string; imageUrl: string | null; initials?: string };

type AmountRowsProps = {
  people: readonly AmountPerson[];
  cents: readonly number[];
  locked: readonly boolean[];
  totalCents: number;
  typing: TypedAmount | null;
  onType: (key: string, text: string) => void;
  onCommitTyping: () => void;
  onStartTyping: (key: string, text: string) => void;
  onToggleLock: (index: number) => void;
  onDrag: (index: number, cents: number) => void;
  currency: string;
};

/** Everybody's exact amount: to type, to drag and to lock. */
export function AmountRows({ people, cents, locked, totalCents, typing, currency, ...on }: AmountRowsProps) {
  return (
    <Card pad="compact" style={{ marginTop: space[3], paddingVertical: space[2] }}>
      {people.map((person, index) => {
        const { key, name } = person;
        const own = cents[index] ?? 0;
        const isLocked = locked[index] === true;
        const othersFree = people.some((_, other) => other !== index && !locked[other]);
        return (
          <View key={key} style={{ paddingVertical: space[1] }}>
            <View style={styles.row}>
              <Avatar id={key} name={name} imageUrl={person.imageUrl} initials={person.initials} />
              <NameLine name={<Text numberOfLines={shortNameLines(name)}>{name}</Text>}>
                {typing?.key === key ? (
                  <PriceField
                    label={`${name}, amount`}
                    value={typing.text}
                    onChangeText={(text) => on.onType(key, text)}
                    onBlur={on.onCommitTyping}
                    autoFocus
                    surface={colors.sunk}
                    width={112}
                    currency={currency}
                  />
                ) : (
                  <Press
                    label={`${name}, amount`}
                    value={formatCents(own, currency)}
                    onPress={() => on.onStartTyping(key, amountText(own))}
                    reach={space[2]}
                    pressedStyle={{ opacity: pressedOpacity }}
                  >
                    <Money cents={own} currency={currency} variant="bodyStrong" />
                  </Press>
                )}
              </NameLine>
              <Press
                role="switch"
                selected={isLocked}
                label={`Lock ${name}`}
                onPress={() => on.onToggleLock(index)}
                reach={space[2]}
              >
                <Icon
                  name={isLocked ? 'lock-closed' : 'lock-open-outline'}
                  size={iconSize.md}
                  color={isLocked ? colors.text : colors.textFaint}
                />
              </Press>
            </View>
            <AmountSlider
              cents={own}
              maxCents={totalCents}
              limitCents={sliderLimit(cents, index, locked, totalCents)}
              disabled={isLocked || !othersFree}
              label={name === 'You' ? 'Your share' : `${name}'s share`}
              currency={currency}
              onChange={(next) => on.onDrag(index, next)}
            />
          </View>
        );
      })}
    </Card>
  );
}

type AmountsLeftProps = {
  /** Below 0 when the amounts come to more than the total. */
  left: number;
  onReset: () => void;
  currency: string;
};

/** How far the amounts are from the total. */
export function AmountsLeft({ left, onReset, currency }: AmountsLeftProps) {
  const color = left === 0 ? colors.positive : colors.negative;
  return (
    <View style={styles.left}>
      <View style={{ flexDirection: 'row', gap: space[1], flexShrink: 1 }}>
        <Money cents={Math.abs(left)} currency={currency} variant="caption" color={color} />
        <Text variant="caption" color={color}>
          {left < 0 ? 'over' : 'left'}
        </Text>
      </View>
      <Press label="Reset to equal" onPress={onReset} reach={10} pressedStyle={{ opacity: pressedOpacity }}>
        <Text variant="caption" color={colors.textMuted}>
          Reset to equal
        </Text>
      </Press>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    minHeight: control.buttonSm + space[3],
  },
  left: { flexDirection: 'row', justifyContent: 'space-between', gap: space[3], marginBottom: space[3] },
});
