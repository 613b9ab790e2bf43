/*
 * Draws one receipt line, either in use or removed. A line in use is a pressable summary with its
 * owners' faces, and when open it adds a panel to pick owners, split pieces, edit or remove. A
 * removed line shows the same summary in fainter ink with a way to restore it. The rows keep no
 * state of their own: presses go through act to the lines state by index, and the result comes
 * back as new props.
 */
import { type ReactNode, useContext, useRef } from 'react';
import { View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { formatMoney } from '@/money/money';
import {
  Button,
  colors,
  control,
  duration,
  iconSize,
  Money,
  pressedOpacity,
  Row,
  radius,
  space,
  Text,
  Toggle,
} from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { fadeAway } from '@/ui/base/glide';
import { Press } from '@/ui/controls/press';
import { EditIcon, ItemActions, joinNames, OwnerFaces, OwnerPicker, type PersonFace } from '@/ui/people';
import { RevealContext } from '@/ui/sheets/use-reveal';
import { assigneesOf, fittedUnits } from './line-state';
import { lineCaption, lineLabel } from './line-words';
import { canSplitByUnit } from './measures';
import type { ReceiptLine } from './receipt-line';
import { UnitSteppers } from './unit-steppers';
import type { ReceiptLinesState } from './use-receipt-lines';

/** Who may own lines, and how they are shown. */
export type LineOwners = {
  /** Everybody who can own a line. */
  faces: readonly PersonFace[];
  faceOf: (userId: string) => PersonFace;
  /** First names. */
  nameOf: (userId: string) => string;
  /**
   * Applied before names and faces are made, so both list the owners in the same order.
   */
  inOrder: (ids: readonly string[]) => string[];
};

/** Everything here stays the same until this row changes: the others of a long receipt are not drawn again. */
export type ReceiptRowProps = {
  line: ReceiptLine;
  /**
   * The line's place in lines.items, which is what the actions take. It is not its place on
   * screen.
   */
  index: number;
  /** A shared discount that is on everybody who owns a line. */
  isVoucher: boolean;
  isOpen: boolean;
  /** Whether the open row shows how many pieces everybody takes. */
  byUnit: boolean;
  /**
   * withItems holds the ids of those who own lines, and stands in for the owners of a voucher.
   */
  owners: LineOwners & { withItems: readonly string[] };
  currency?: string;
  /** The lines were typed, not read. */
  manual: boolean;
  /**
   * True when motion is reduced: panels then come and go without a fade.
   */
  still: boolean;
  /** Does something with the lines as they are when it is called. */
  act: (step: (lines: ReceiptLinesState) => void) => void;
};

/** One line of a receipt. Pressing it asks whose it is. */
export function ReceiptRow(row: ReceiptRowProps) {
  const { line, index, isVoucher, isOpen, still, currency, act } = row;
  const { faceOf, nameOf, inOrder, withItems } = row.owners;
  // Android may flatten a plain view out of the native tree. With collapsable off there is a
  // native view behind this ref for reveal to work on.
  const view = useRef<View>(null);
  // May be absent, hence the optional call below: the row then opens without being revealed.
  const reveal = useContext(RevealContext);
  // A voucher's own state is shared and names nobody, so the people it is really on are shown in
  // its place.
  const ownerIds = inOrder(isVoucher ? withItems : assigneesOf(line.state));
  const names = joinNames(ownerIds.map(nameOf));
  const isMarked = isChanged(line, row.manual);
  const caption = lineCaption(line, isVoucher, { currency, nameOf, inOrder });
  // With no owners the names are empty and the line is read out as shared. The edit mark is an
  // icon inside the press, so it is put into words here too.
  const spoken = [lineLabel(line), names || 'shared', ...(isMarked ? ['edited'] : [])].join(', ');
  return (
    <View
      ref={view}
      collapsable={false}
      style={isOpen && { backgroundColor: colors.sunk, borderRadius: radius.sm }}
    >
      <Press
        label={spoken}
        value={[formatMoney(line.price, currency), caption].filter(Boolean).join(', ')}
        aria-expanded={isOpen}
        onPress={() => {
          act((lines) => lines.toggleOpen(index));
          // isOpen is still the value from before this press, so the row is revealed when it opens
          // and not when it closes.
          if (!isOpen) reveal?.(view);
        }}
        style={{ minHeight: control.target, justifyContent: 'center', padding: space[2], outlineOffset: -2 }}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <MainLine line={line} currency={currency} isMarked={isMarked} isBold={isOpen}>
          {ownerIds.length > 0 && <OwnerFaces people={ownerIds.map(faceOf)} names={names} />}
        </MainLine>
        <Caption text={caption} color={colors.textMuted} />
      </Press>
      {isOpen && (
        <Animated.View
          entering={still ? undefined : PANEL_IN}
          exiting={still ? undefined : fadeAway}
          style={{ gap: space[2], paddingHorizontal: space[2], paddingBottom: space[2] }}
        >
          <OwnerPanel {...row} />
        </Animated.View>
      )}
    </View>
  );
}

/** Whose the line is, and the ways to correct it. */
function OwnerPanel({ line, index, isVoucher, byUnit, owners, manual, act }: ReceiptRowProps) {
  const { faces } = owners;
  const { state, quantity } = line;
  // Null means that the line cannot be split: it is a voucher, is weighed, or does not count 2 to
  // 99 whole pieces. Otherwise it is the number of pieces to share out. The steppers need both
  // this and byUnit, so a line that stops being divisible falls back to the owner picker.
  const divisible = canSplitByUnit(line) && !isVoucher && quantity !== null ? quantity : null;
  // Without units for the owners this is 0, and the note then says that all pieces are shared.
  const taken = (fittedUnits(state, quantity) ?? []).reduce((total, count) => total + count, 0);
  return (
    <>
      <Row>
        <Text variant="micro" color={colors.textMuted} style={{ flex: 1 }}>
          Whose is this?
        </Text>
        <ItemActions
          onEdit={() => act((lines) => lines.startEdit(index))}
          onRemove={() => act((lines) => lines.deleteItem(index))}
          removeLabel={manual ? 'Remove item' : 'Not on receipt'}
        />
      </Row>
      {divisible !== null && (
        <Row style={{ gap: space[2], minHeight: control.target }}>
          <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
            {byUnit ? takenNote(taken, divisible) : `Split by unit · ${divisible} of them`}
          </Text>
          <Toggle
            label="Split by unit"
            value={byUnit}
            onValueChange={(on) => act((lines) => lines.switchByUnit(index, on))}
          />
        </Row>
      )}
      {divisible !== null && byUnit ? (
        <UnitSteppers
          people={faces}
          state={state}
          quantity={divisible}
          onStep={(userId, delta) => act((lines) => lines.stepUnits(index, userId, delta))}
        />
      ) : (
        <OwnerPicker
          onSunk
          people={faces}
          owners={assigneesOf(state)}
          onShared={() => act((lines) => lines.setItemOwner(index, 'shared'))}
          onToggle={(userId) => act((lines) => lines.setItemOwner(index, userId))}
        />
      )}
    </>
  );
}

/**
 * Three of five gives "3 of 5 taken · 2 shared", and five of five gives just "5 of 5 taken".
 */
const takenNote = (taken: number, quantity: number) =>
  `${taken} of ${quantity} taken${taken < quantity ? ` · ${quantity - taken} shared` : ''}`;

/** A line that is not part of the expense. */
export function RemovedRow({
  line,
  index,
  isVoucher,
  still,
  currency,
  manual,
  owners,
  act,
}: ReceiptRowProps) {
  const { nameOf, inOrder } = owners;
  // No press on the line itself and no owner panel: a removed line has to be restored before it
  // can be given to anybody.
  return (
    <Animated.View entering={still ? undefined : PANEL_IN} style={{ padding: space[2] }}>
      <Row>
        <View style={{ flex: 1 }}>
          <MainLine line={line} currency={currency} isMarked={isChanged(line, manual)} ink={colors.textFaint}>
            {null}
          </MainLine>
        </View>
        <Button
          title="Restore"
          small
          variant="ghost"
          // Its words, and not its inner edge, end where all prices do.
          style={{ paddingHorizontal: space[3], marginRight: -space[3] }}
          onPress={() => act((lines) => lines.restoreItem(index))}
        />
      </Row>
      <Caption text={lineCaption(line, isVoucher, { currency, nameOf, inOrder })} color={colors.textFaint} />
    </Animated.View>
  );
}

type MainLineProps = {
  line: ReceiptLine;
  currency?: string;
  isMarked: boolean;
  isBold?: boolean;
  /**
   * Colours the name and the price alike, so that a removed line fades as a whole.
   */
  ink?: string;
  /** Between the name and the price. */
  children: ReactNode;
};

/**
 * The name takes all the width that is left, which keeps the faces, the mark and the price at the
 * far edge. A row that is not open uses the lighter variant, since isBold may be left out.
 */
function MainLine({ line, currency, isMarked, isBold, ink = colors.text, children }: MainLineProps) {
  return (
    <Row style={{ gap: space[2] }}>
      <Text
        variant={isBold ? 'bodyStrong' : 'body'}
        color={ink}
        numberOfLines={nameLines(2)}
        style={{ flex: 1 }}
      >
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

/**
 * An empty caption draws nothing at all, so a line without one takes up no extra height.
 */
const Caption = ({ text, color }: { text: string; color: string }) =>
  text ? (
    <Text variant="caption" color={color}>
      {text}
    </Text>
  ) : null;

/** Typed lines are all by hand: a mark on each of them would say nothing. */
const isChanged = ({ edited, added }: ReceiptLine, manual: boolean): boolean =>
  !manual && (!!edited || !!added);

/**
 * Shared with the list, so that panels, rules and captions appear at the same pace. It does not
 * look at still: whoever uses it has to leave it out when motion is reduced.
 */
export const PANEL_IN = FadeIn.duration(duration.base);
