import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { Button } from '@/ui/button';
import { EditIcon, ItemActions, joinNames, OwnerFaces, OwnerPicker } from '@/ui/interaction/people';
import { Money } from '@/ui/money';
import { Press } from '@/ui/press';
import { Row } from '@/ui/row';
import { Text } from '@/ui/text';
import { Toggle } from '@/ui/toggle';
import { colors, control, duration, iconSize, pressedOpacity, radius, space } from '@/ui/tokens';
import { assigneesOf, fittedUnits, type LineState } from './line-state';
import { lineCaption, lineLabel } from './line-words';
import { canSplitByUnit } from './measures';
import type { ReceiptLine } from './receipt-line';
import type { ReceiptLinesProps } from './receipt-lines';
import { UnitSteppers } from './unit-steppers';

type ReceiptRowProps = Omit<ReceiptLinesProps, 'moneyStates' | 'hintInk'> & {
  line: ReceiptLine;
  index: number;
  /** Whose the line is for the money. */
  moneyState: LineState;
  still: boolean;
};

/** One line of a receipt. Pressing it asks whose it is. */
export function ReceiptRow({ line, index, moneyState, still, ...list }: ReceiptRowProps) {
  const { lines, faceOf, nameOf, inOrder } = list;
  const owners = inOrder(assigneesOf(moneyState));
  const names = joinNames(owners.map(nameOf));
  const isOpen = lines.expandedIdx === index;
  const isMarked = isChanged(line, list.manual);
  const spoken = [lineLabel(line), names || 'shared', ...(isMarked ? ['edited'] : [])].join(', ');
  return (
    <View style={isOpen && { backgroundColor: colors.sunk, borderRadius: radius.sm }}>
      <Press
        label={spoken}
        aria-expanded={isOpen}
        onPress={() => lines.toggleOpen(index)}
        style={{ minHeight: control.target, justifyContent: 'center', padding: space[2], outlineOffset: -2 }}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <MainLine line={line} currency={list.currency} isMarked={isMarked} isBold={isOpen}>
          {owners.length > 0 && <OwnerFaces people={owners.map(faceOf)} names={names} />}
        </MainLine>
        <Caption text={lineCaption(line, moneyState, list)} color={colors.textMuted} />
      </Press>
      {isOpen && (
        <Animated.View
          entering={still ? undefined : PANEL_IN}
          exiting={still ? undefined : PANEL_OUT}
          style={{ gap: space[2], paddingHorizontal: space[2], paddingBottom: space[2] }}
        >
          <OwnerPanel line={line} index={index} moneyState={moneyState} still={still} {...list} />
        </Animated.View>
      )}
    </View>
  );
}

/** Whose the line is, and the ways to correct it. */
function OwnerPanel({ line, index, moneyState, lines, faces, manual }: ReceiptRowProps) {
  const { state, quantity } = line;
  const isSettled = state === 'shared' && moneyState !== 'shared';
  const divisible = canSplitByUnit(line) && !isSettled && quantity !== null ? quantity : null;
  const taken = (fittedUnits(state, quantity) ?? []).reduce((total, count) => total + count, 0);
  return (
    <>
      <Row>
        <Text variant="micro" color={colors.textMuted} style={{ flex: 1 }}>
          Whose is this?
        </Text>
        <ItemActions
          onEdit={() => lines.startEdit(index)}
          onRemove={() => lines.deleteItem(index)}
          removeLabel={manual ? 'Remove item' : 'Not on receipt'}
        />
      </Row>
      {divisible !== null && (
        <Row style={{ gap: space[2], minHeight: control.target }}>
          <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
            {lines.byUnit ? takenNote(taken, divisible) : `Split by unit · ${divisible} of them`}
          </Text>
          <Toggle
            label="Split by unit"
            value={lines.byUnit}
            onValueChange={(on) => lines.switchByUnit(index, on)}
          />
        </Row>
      )}
      {divisible !== null && lines.byUnit ? (
        <UnitSteppers
          people={faces}
          state={state}
          quantity={divisible}
          onStep={(userId, delta) => lines.stepUnits(index, userId, delta)}
        />
      ) : (
        <OwnerPicker
          onSunk
          people={faces}
          owners={isSettled ? [] : assigneesOf(moneyState)}
          onShared={() => lines.setItemOwner(index, 'shared')}
          onToggle={(userId) => lines.setItemOwner(index, userId)}
        />
      )}
    </>
  );
}

const takenNote = (taken: number, quantity: number) =>
  `${taken} of ${quantity} taken${taken < quantity ? ` · ${quantity - taken} shared` : ''}`;

type RemovedRowProps = Pick<ReceiptRowProps, 'line' | 'index' | 'moneyState' | 'still'> &
  Pick<ReceiptLinesProps, 'lines' | 'currency' | 'manual' | 'nameOf' | 'inOrder'>;

/** A line that is not part of the expense. */
export function RemovedRow({ line, index, moneyState, still, ...list }: RemovedRowProps) {
  return (
    <Animated.View entering={still ? undefined : PANEL_IN} style={{ padding: space[2] }}>
      <MainLine
        line={line}
        currency={list.currency}
        isMarked={isChanged(line, list.manual)}
        ink={colors.textFaint}
      >
        {null}
      </MainLine>
      <Row style={{ justifyContent: 'space-between' }}>
        <View style={{ flex: 1 }}>
          <Caption text={lineCaption(line, moneyState, list)} color={colors.textFaint} />
        </View>
        <Button title="Restore" small variant="ghost" onPress={() => list.lines.restoreItem(index)} />
      </Row>
    </Animated.View>
  );
}

type MainLineProps = {
  line: ReceiptLine;
  currency?: string;
  isMarked: boolean;
  isBold?: boolean;
  ink?: string;
  /** Between the name and the price. */
  children: ReactNode;
};

function MainLine({ line, currency, isMarked, isBold, ink = colors.text, children }: MainLineProps) {
  return (
    <Row style={{ gap: space[2] }}>
      <Text variant={isBold ? 'bodyStrong' : 'body'} color={ink} numberOfLines={2} style={{ flex: 1 }}>
        {lineLabel(line)}
      </Text>
      {children}
      {isMarked && (
        <View accessible role="img" aria-label="Edited">
          <EditIcon size={iconSize.sm} color={colors.textFaint} />
        </View>
      )}
      <Money dollars={line.price} currency={currency} variant="caption" color={ink} />
    </Row>
  );
}

const Caption = ({ text, color }: { text: string; color: string }) =>
  text ? (
    <Text variant="caption" color={color}>
      {text}
    </Text>
  ) : null;

/** Typed lines are all by hand: a mark on each of them would say nothing. */
const isChanged = ({ edited, added }: ReceiptLine, manual: boolean): boolean =>
  !manual && (!!edited || !!added);

export const PANEL_IN = FadeIn.duration(duration.base);
export const PANEL_OUT = FadeOut.duration(duration.fast);
