/*
 * Draws a receipt's lines as one keyed list: the assigned ones, a rule where the order asks for
 * it, the rest, and then the adjustments under a caption. Below it come the switch for removed
 * lines and the button to add one, unless a line is being edited. What the lines are and what can
 * be done to them comes from one state object. Rows reach it through a steady callback and are
 * memoised, so a change to one line need not draw the others again.
 */
import { Fragment, memo, type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated from 'react-native-reanimated';
import { plural } from '@/money/text';
import { colors, control, DashedRule, iconSize, pressedOpacity, radius, space, Text } from '@/ui';
import { fadeAway, glide } from '@/ui/base/glide';
import { reduceMotion } from '@/ui/base/motion';
import { useSteady } from '@/ui/base/use-steady';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { EditPanel } from './edit-panel';
import { assigneesOf, isDeleted } from './line-state';
import { adjustmentsCaption } from './line-words';
import { MoveHint } from './move-hint';
import { type LineOwners, PANEL_IN, ReceiptRow, type ReceiptRowProps, RemovedRow } from './receipt-row';
import type { ReceiptLinesState } from './use-receipt-lines';

export type ReceiptLinesProps = LineOwners & {
  lines: ReceiptLinesState;
  /** Shared discounts are on everybody who owns a line. */
  hasVouchers: boolean;
  currency?: string;
  /** The lines were typed, not read. */
  manual: boolean;
  /** No line can take anything off the bill. */
  noDiscounts?: boolean;
  /** In which a line glows that has moved. */
  hintInk: string;
};

/** The lines of a receipt by their owners, to be given to people, corrected and removed. */
export function ReceiptLines({
  lines,
  hasVouchers,
  currency,
  manual,
  noDiscounts,
  hintInk,
  ...people
}: ReceiptLinesProps) {
  const { itemOrder, moveHint, editing } = lines;
  // The function is handed over as an initialiser, so the setting is read once on mount and stays
  // the same for all rows while the list is mounted.
  const [still] = useState(reduceMotion);
  const owners = useSameOwners(people, lines);
  // Rows get this one callback in place of the lines object, whose changes would defeat their
  // memo. The object is passed to each step as an argument, so a row never holds an old one.
  const act = useSteady((step: (lines: ReceiptLinesState) => void) => step(lines));

  // The index finds the line and is what the actions take, while the key is the line's uid. That
  // lets a row keep its component, and glide, when its place in the order changes. Only the line
  // at editingIdx is given the whole lines object, and a line that has not moved gets 0, which
  // MoveHint takes as no glow.
  const rowOf = (index: number): ReactNode => {
    const line = lines.items[index];
    if (!line) return null;
    const isOpen = lines.expandedIdx === index;
    return (
      <LineRow
        key={line.uid}
        line={line}
        index={index}
        isVoucher={hasVouchers && line.price < 0 && line.state === 'shared'}
        isOpen={isOpen}
        byUnit={isOpen && lines.byUnit}
        owners={owners}
        currency={currency}
        manual={manual}
        still={still}
        act={act}
        edited={lines.editingIdx === index ? lines : null}
        movedAt={moveHint.uids.includes(line.uid) ? moveHint.key : 0}
        noDiscounts={noDiscounts}
        hintInk={hintInk}
      />
    );
  };
  // The rule and the caption sit in the same array as the rows, so they need keys of their own and
  // the same glide as the rows around them.
  const between = (key: string, content: ReactNode) => (
    <Animated.View
      key={key}
      layout={still ? undefined : glide}
      entering={still ? undefined : PANEL_IN}
      exiting={still ? undefined : fadeAway}
      style={styles.between}
    >
      {content}
    </Animated.View>
  );

  // Kinds are looked up in display order for the caption, and an empty list leaves the heading out
  // altogether.
  const kinds = itemOrder.adjustments.map((index) => lines.items[index]?.kind);
  return (
    <>
      {lines.keptCount === 0 && !editing && (
        <Text variant="caption" color={colors.textMuted} style={styles.between}>
          {manual ? 'No items' : 'No items on this receipt'}
        </Text>
      )}
      {/* One list, so that a row stays itself on its way from one part to another. */}
      {[
        ...itemOrder.assigned.map(rowOf),
        itemOrder.rule && between('rule', <DashedRule />),
        ...itemOrder.rest.map(rowOf),
        kinds.length > 0 &&
          between(
            'adjustments',
            <Text variant="micro" color={colors.textMuted}>
              {adjustmentsCaption(kinds)}
            </Text>,
          ),
        ...itemOrder.adjustments.map(rowOf),
      ]}
      {!editing && (
        <Fragment key="below">
          <RemovedSwitch lines={lines} manual={manual} />
          <AddButton
            label={manual || lines.keptCount === 0 ? 'Add an item' : 'Add an item the scan missed'}
            onPress={lines.addItem}
          />
        </Fragment>
      )}
    </>
  );
}

/** The same object for as long as everybody in it looks the same. */
function useSameOwners(people: LineOwners, { items }: ReceiptLinesState): ReceiptRowProps['owners'] {
  // The set names a person once, however many lines they own.
  const withItems = [...new Set(items.flatMap(({ state }) => assigneesOf(state)))];
  // Owners of lines are added because they may not be among the faces on offer. Only looks are
  // compared: new functions in people do not by themselves give the rows a new object.
  const key = JSON.stringify([people.faces, withItems.map(people.faceOf)]);
  const owners = { ...people, withItems };
  const [kept, setKept] = useState({ key, owners });
  if (kept.key === key) return kept.owners;
  // Setting state while rendering makes React run this component again at once. The key check
  // above ends that, since the second pass finds the key it has just stored.
  setKept({ key, owners });
  return owners;
}

/**
 * The memo compares these one by one, so a value built anew on each render would draw the row
 * again every time.
 */
type LineRowProps = ReceiptRowProps & {
  /** While this line is corrected or typed in. */
  edited: ReceiptLinesState | null;
  /** Changes when the line has come to a new place. */
  movedAt: number;
  noDiscounts?: boolean;
  hintInk: string;
};

/**
 * Editing is asked about before removal, so a line with both shows the edit panel. The glow is the
 * first child and lies behind whichever content follows.
 */
const LineRow = memo(function LineRow({ edited, movedAt, noDiscounts, hintInk, ...row }: LineRowProps) {
  return (
    <Animated.View layout={row.still ? undefined : glide} style={edited && styles.panel}>
      <MoveHint at={movedAt} color={hintInk} />
      {edited ? (
        <EditPanel line={row.line} lines={edited} currency={row.currency} noDiscounts={noDiscounts} />
      ) : isDeleted(row.line.state) ? (
        <RemovedRow {...row} />
      ) : (
        <ReceiptRow {...row} />
      )}
    </Animated.View>
  );
});

function RemovedSwitch({ lines, manual }: Pick<ReceiptLinesProps, 'lines' | 'manual'>) {
  const { removedCount, showRemoved, setShowRemoved } = lines;
  if (removedCount === 0) return null;
  // Ends in the separator so that the spoken label is count and action joined, while on screen the
  // action is a text of its own and stands out by colour.
  const count = `${plural(removedCount, 'item')} removed${manual ? '' : ' from scan'} · `;
  // Names what a press will do, not what is shown now.
  const action = showRemoved ? 'Hide' : 'Show';
  return (
    <Press
      label={count + action}
      aria-expanded={showRemoved}
      onPress={() => setShowRemoved(!showRemoved)}
      style={styles.action}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Text variant="caption" color={colors.textMuted} style={{ flexShrink: 1 }}>
        {count}
        <Text variant="caption">{action}</Text>
      </Text>
    </Press>
  );
}

/**
 * The label is both spoken and shown, and may shrink so that a long one wraps beside the icon.
 */
function AddButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Press label={label} onPress={onPress} style={styles.action} pressedStyle={{ opacity: pressedOpacity }}>
      <Icon name="add" size={iconSize.sm} color={colors.text} />
      <Text variant="bodyStrong" style={{ flexShrink: 1 }}>
        {label}
      </Text>
    </Press>
  );
}

const styles = StyleSheet.create({
  between: { paddingHorizontal: space[2], paddingVertical: space[2] },
  panel: {
    gap: space[2],
    marginVertical: space[1],
    padding: space[3],
    borderRadius: radius.sm,
    backgroundColor: colors.sunk,
  },
  action: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    minHeight: control.target,
    paddingHorizontal: space[2],
    outlineOffset: -2,
  },
});
