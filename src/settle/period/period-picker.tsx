/*
 * Offers the periods in a sheet, one row each in the order given, with an explanation of the kinds
 * below. It keeps no state: the caller owns `visible` and `selected`, and a press only reports the
 * row's key through `onPick`. Picking does not call `onClose`, so closing the sheet after a choice
 * is up to the caller.
 */
import { View } from 'react-native';
import { PERIOD_EXPLAINER, PERIOD_KIND_LABEL } from '@/money/settle-labels';
import type { PeriodKind } from '@/money/settle-periods';
import { colors, control, iconSize, PAGE_PAD, Row, Sheet, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { RowDivider } from './cards';
import { StatusPill } from './pills';

/**
 * `key` has to be unique in the list, as it identifies the row, is compared with `selected` and
 * goes to `onPick`. `total` is finished text; null leaves it out of the row and of the spoken
 * label, where `filter(Boolean)` avoids an empty part between two commas.
 */
type PeriodChoice = { key: string; label: string; total: string | null; kind: PeriodKind };

/**
 * `positive` makes `StatusPill` draw a tick of its own, so a closed period has one in its pill
 * whether or not it is selected; the checkmark at the row's end marks the selection.
 */
const TONES = { open: 'accent', settled: 'neutral', closed: 'positive' } as const;

type PeriodPickerProps = {
  visible: boolean;
  onClose: () => void;
  periods: readonly PeriodChoice[];
  /**
   * A key that is not in `periods` leaves every row unmarked.
   */
  selected: string;
  onPick: (key: string) => void;
};

/**
 * Five periods still fit the compact size, a sixth asks for the medium one. The negative margin
 * widens the list by `PAGE_PAD` on both sides and each row pads itself by as much, so the
 * pressable area is wider while the text stays in line with the explanation.
 */
export const PeriodPicker = ({ visible, onClose, periods, selected, onPick }: PeriodPickerProps) => (
  <Sheet visible={visible} onClose={onClose} title="Periods" size={periods.length > 5 ? 'medium' : 'compact'}>
    <View style={{ marginHorizontal: -PAGE_PAD }}>
      {periods.map(({ key, label, total, kind }, index) => (
        <Press
          key={key}
          label={[label, total, PERIOD_KIND_LABEL[kind]].filter(Boolean).join(', ')}
          selected={key === selected}
          onPress={() => onPick(key)}
          style={{ justifyContent: 'center', minHeight: control.row, paddingHorizontal: PAGE_PAD }}
          pressedStyle={{ opacity: 0.6 }}
        >
          {index > 0 && <RowDivider inset={space[5]} />}
          <Row style={{ flexWrap: 'wrap', columnGap: space[3], paddingVertical: space[2] }}>
            <View style={{ flexShrink: 1 }}>
              <Text variant="title3" numberOfLines={nameLines()}>
                {label}
              </Text>
              {total && (
                <Text variant="caption" color={colors.textMuted} tabular>
                  {total}
                </Text>
              )}
            </View>
            <StatusPill label={PERIOD_KIND_LABEL[kind]} tone={TONES[kind]} />
            <View style={{ flex: 1, alignItems: 'flex-end' }}>
              {key === selected && <Icon name="checkmark" size={iconSize.md} color={colors.text} />}
            </View>
          </Row>
        </Press>
      ))}
    </View>
    <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[3] }}>
      {PERIOD_EXPLAINER}
    </Text>
  </Sheet>
);
