import { Fragment, type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { LinearTransition } from 'react-native-reanimated';
import { plural } from '@/money/text';
import { DashedRule } from '@/ui/dashed-rule';
import { Icon } from '@/ui/icon';
import type { PersonFace } from '@/ui/interaction/people';
import { easing, reduceMotion } from '@/ui/motion';
import { Press } from '@/ui/press';
import { Text } from '@/ui/text';
import { colors, control, duration, iconSize, pressedOpacity, radius, space } from '@/ui/tokens';
import { EditPanel } from './edit-panel';
import { isDeleted, type LineState } from './line-state';
import { adjustmentsCaption } from './line-words';
import { MoveHint } from './move-hint';
import { PANEL_IN, PANEL_OUT, ReceiptRow, RemovedRow } from './receipt-row';
import type { ReceiptLinesState } from './use-receipt-lines';

export type ReceiptLinesProps = {
  lines: ReceiptLinesState;
  /** Whose each line is for the money. */
  moneyStates: readonly LineState[];
  currency?: string;
  /** The lines were typed, not read. */
  manual: boolean;
  /** Everybody who can own a line. */
  faces: readonly PersonFace[];
  faceOf: (userId: string) => PersonFace;
  /** First names. */
  nameOf: (userId: string) => string;
  inOrder: (ids: readonly string[]) => string[];
  /** In which a line glows that has moved. */
  hintInk: string;
};

/** The lines of a receipt by their owners, to be given to people, corrected and removed. */
export function ReceiptLines({ moneyStates, hintInk, ...list }: ReceiptLinesProps) {
  const { lines, manual, currency } = list;
  const { itemOrder, moveHint, editing } = lines;
  const [still] = useState(reduceMotion);

  const rowOf = (index: number): ReactNode => {
    const line = lines.items[index];
    if (!line) return null;
    const isEdited = lines.editingIdx === index;
    const row = { line, index, moneyState: moneyStates[index] ?? line.state, still, ...list };
    return (
      <Animated.View key={line.uid} layout={still ? undefined : ROW_LAYOUT} style={isEdited && styles.panel}>
        <MoveHint at={moveHint.uids.includes(line.uid) ? moveHint.key : 0} color={hintInk} />
        {isEdited ? (
          <EditPanel line={line} lines={lines} currency={currency} />
        ) : isDeleted(line.state) ? (
          <RemovedRow {...row} />
        ) : (
          <ReceiptRow {...row} />
        )}
      </Animated.View>
    );
  };
  const between = (key: string, content: ReactNode) => (
    <Animated.View
      key={key}
      layout={still ? undefined : ROW_LAYOUT}
      entering={still ? undefined : PANEL_IN}
      exiting={still ? undefined : PANEL_OUT}
      style={styles.between}
    >
      {content}
    </Animated.View>
  );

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

function RemovedSwitch({ lines, manual }: Pick<ReceiptLinesProps, 'lines' | 'manual'>) {
  const { removedCount, showRemoved, setShowRemoved } = lines;
  if (removedCount === 0) return null;
  const count = `${plural(removedCount, 'item')} removed${manual ? '' : ' from scan'} · `;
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

const ROW_LAYOUT = LinearTransition.duration(duration.base).easing(easing);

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
