import { useContext, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { toggleIn } from '@/money/expense-filter';
import { formatCents } from '@/money/money';
import { colors, control, iconSize, Money, pressedOpacity, Row, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { ChoiceRow, ListCard, PersonOption } from '@/ui/form';
import { Icon } from '@/ui/icons/icon';
import { RevealContext } from '@/ui/sheets/use-reveal';
import { ReadingItems } from '../photo/photo-status';
import type { ByItemPreview } from './by-item';
import { sharedLabel, shareOfPool } from './line-order';
import { ReceiptLines, type ReceiptLinesProps } from './receipt-lines';

type ItemsCardProps = Pick<ReceiptLinesProps, 'lines' | 'faces' | 'faceOf' | 'inOrder' | 'noDiscounts'> & {
  preview: Pick<ByItemPreview, 'restCents'> & Partial<ByItemPreview>;
  currency: string;
  /** The lines were read from a photo. */
  scannedLines: boolean;
  firstName: (userId: string) => string;
  isTrip: boolean;
  itemsPending: boolean;
  /** What the till handed out, as the receipt says. */
  cashOutCents: number | null;
  photoUri: string | null;
  /** Null where a photo brings no lines: those of a stored expense stay. */
  onScan: (() => void) | null;
};

type ItemsBodyProps = ItemsCardProps & {
  preview: ByItemPreview;
  /** There is somebody to share with. */
  canShare: boolean;
  /** Who shares what nobody owns. */
  byItemParticipants: readonly string[];
  /** All members, in the order in which people are shown. */
  ordered: readonly string[];
  byItemOpen: 'shared' | null;
  setByItemOpen: (open: 'shared' | null) => void;
  money: (cents: number) => string;
  /** "You" for the viewer, else the first name. */
  labelOf: (userId: string) => string;
  setByItemShared: (userIds: readonly string[]) => void;
};

/** Splitting an expense by the lines of its receipt. */
export function ItemsBody(props: ItemsBodyProps) {
  return (
    <>
      <ItemsCard {...props} />
      {props.canShare && (
        <View style={{ marginTop: space[4] }}>
          <Sharers {...props} />
        </View>
      )}
    </>
  );
}

/** The lines with the way to a photo of them, where what nobody owns is everybody's. */
export function ItemsCard(props: ItemsCardProps) {
  const { lines, photoUri, onScan } = props;
  return (
    <>
      <ListCard>
        <Lines {...props} />
        {!photoUri && onScan && <ScanButton onPress={onScan} />}
      </ListCard>
      {lines.toast && <RemovedNote lines={lines} toast={lines.toast} />}
    </>
  );
}

function Lines(props: ItemsCardProps) {
  const { lines, preview, currency, scannedLines, itemsPending, cashOutCents, isTrip } = props;
  return (
    <View style={{ padding: space[2] }}>
      {itemsPending ? (
        <ReadingItems />
      ) : (
        <ReceiptLines
          lines={lines}
          hasVouchers={!!preview.summary?.hasVouchers}
          currency={currency}
          manual={!scannedLines}
          noDiscounts={props.noDiscounts}
          faces={props.faces}
          faceOf={props.faceOf}
          nameOf={props.firstName}
          inOrder={props.inOrder}
          hintInk={isTrip ? colors.tripWash : colors.accentWash}
        />
      )}
      {preview.restCents > 0 && !itemsPending && (
        <Row style={{ gap: space[2], padding: space[2] }}>
          <Text variant="bodyStrong" style={{ flex: 1 }}>
            Rest of the bill
          </Text>
          <Money
            cents={preview.restCents}
            currency={currency}
            variant="bodyStrong"
            color={colors.textMuted}
          />
        </Row>
      )}
      {cashOutCents !== null && scannedLines && (
        <Text variant="caption" color={colors.textMuted} style={{ padding: space[2] }}>
          Cash out of {formatCents(cashOutCents, currency)} is left out. It was money in hand, not part of
          this expense.
        </Text>
      )}
    </View>
  );
}

function ScanButton({ onPress }: { onPress: () => void }) {
  return (
    <Press
      label="Scan receipt"
      onPress={onPress}
      style={styles.scan}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name="receipt-outline" size={iconSize.md} color={colors.text} />
      <Text variant="bodyStrong">Scan receipt</Text>
    </Press>
  );
}

type RemovedNoteProps = Pick<ItemsCardProps, 'lines'> & { toast: { name: string; idx: number } };

function RemovedNote({ lines, toast }: RemovedNoteProps) {
  const row = useRef<View>(null);
  const reveal = useContext(RevealContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each removal shows its own way back
  useEffect(() => reveal?.(row), [reveal, toast]);
  const undo = () => {
    lines.restoreItem(toast.idx);
    lines.setToast(null);
  };
  return (
    <Row ref={row} aria-live="polite" style={{ gap: space[3], marginTop: space[3] }}>
      <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines(2)} style={{ flex: 1 }}>
        Removed {toast.name}
      </Text>
      <Press
        label="Undo"
        onPress={undo}
        reach={8}
        style={styles.undo}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <Icon name="arrow-undo" size={iconSize.sm} color={colors.text} />
        <Text variant="bodyStrong">Undo</Text>
      </Press>
    </Row>
  );
}

/** Who shares what nobody owns. */
function Sharers(props: ItemsBodyProps) {
  const { lines, preview, faceOf, ordered, byItemParticipants, byItemOpen, setByItemOpen } = props;
  const { summary } = preview;
  const hasOwners = !!summary && summary.assigned.length > 0;
  return (
    <ChoiceRow
      first
      icon="people-outline"
      label="Everything else, shared by"
      labelSmall
      value={sharedLabel(byItemParticipants, ordered, props.labelOf)}
      faces={ordered.filter((id) => byItemParticipants.includes(id)).map(faceOf)}
      open={byItemOpen === 'shared'}
      onToggle={() => {
        lines.setExpandedIdx(null);
        setByItemOpen(byItemOpen === 'shared' ? null : 'shared');
      }}
      hint={hasOwners ? 'Choose who splits the non-personal items.' : 'Choose who splits this.'}
    >
      {ordered.map((id, index) => {
        const isSharer = byItemParticipants.includes(id);
        const cents = isSharer && summary ? shareOfPool(summary.pooled, id) : null;
        const amount = cents === null ? undefined : props.money(cents);
        return (
          <PersonOption
            key={id}
            first={index === 0}
            person={faceOf(id)}
            name={props.labelOf(id)}
            checked={isSharer}
            onPress={() => props.setByItemShared(toggleIn(byItemParticipants, id))}
            amountLabel={amount}
            amount={
              amount && (
                <Text tabular color={colors.textMuted}>
                  {amount}
                </Text>
              )
            }
          />
        );
      })}
    </ChoiceRow>
  );
}

const styles = StyleSheet.create({
  scan: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[2],
    height: control.button,
    borderTopWidth: 1,
    borderTopColor: colors.hairline,
    outlineOffset: -2,
  },
  undo: { flexDirection: 'row', alignItems: 'center', gap: space[1] },
});
