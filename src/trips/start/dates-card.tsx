/*
 * Shows the start and end of a trip as two cells, with one set of date wheels below for the cell
 * that is open. All state is the caller's: a press on a cell reports which one should be open, and
 * the wheels report the day to onStart or onEnd. Between the cells stands the length of the trip,
 * or an arrow when tripDayCount gives null.
 */
import { View } from 'react-native';
import { Card, Chip, colors, iconSize, Row, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { DateWheels, useToday } from '@/ui/days';
import { Icon } from '@/ui/icons/icon';
import { dayCountLabel, fromCellLabel, tripDayCount, untilCellLabel } from '../date-words';

/**
 * One value for both cells, so that two can't be open at once; null means that both are closed.
 */
export type OpenCell = 'start' | 'end' | null;

type DatesCardProps = {
  start: string;
  end: string | null;
  /** Whose date is being picked. */
  open: OpenCell;
  onOpen: (cell: OpenCell) => void;
  /**
   * Hands over only the new start. The card doesn't move an end that would then lie before it, so
   * that is up to the caller.
   */
  onStart: (day: string) => void;
  /**
   * Null takes the end away again.
   */
  onEnd: (day: string | null) => void;
};

/**
 * Serves both as the text of an end cell without a date and as the label of the chip that clears
 * the end.
 */
const NOT_SURE = 'Not sure yet';

/** From when until when the trip goes; its end may stay open. */
export function DatesCard({ start, end, open, onOpen, onStart, onEnd }: DatesCardProps) {
  const today = useToday();
  const days = tripDayCount(start, end);
  // Pressing the open cell closes it: with 'end' open, a press on Until reports null and a press
  // on From reports 'start'.
  const toggle = (cell: OpenCell) => () => onOpen(open === cell ? null : cell);
  // The wheels are keyed by the open cell, so going from one cell to the other mounts a new set
  // and carries no position over. For a trip without an end they stand at the start day and are
  // flagged as empty, with the start as their lowest day.
  return (
    <Card pad="compact" style={{ marginBottom: 0, gap: space[3] }}>
      <Row style={{ gap: space[2] }}>
        <DateCell
          label="From"
          value={fromCellLabel(start, today)}
          open={open === 'start'}
          onPress={toggle('start')}
        />
        {days === null ? (
          <Icon name="arrow-forward" size={iconSize.sm} color={colors.textFaint} />
        ) : (
          <View
            style={{
              paddingVertical: space[1],
              paddingHorizontal: space[2],
              borderRadius: radius.full,
              backgroundColor: colors.tripWash,
            }}
          >
            <Text variant="captionMedium" color={colors.tripDeep}>
              {dayCountLabel(days)}
            </Text>
          </View>
        )}
        <DateCell
          right
          label="Until"
          value={untilCellLabel(end, today) ?? NOT_SURE}
          faint={!end}
          open={open === 'end'}
          onPress={toggle('end')}
        />
      </Row>
      {open && (
        <DateWheels
          key={open}
          value={open === 'start' ? start : (end ?? start)}
          empty={open === 'end' && !end}
          minimumDate={open === 'end' ? start : undefined}
          onChange={open === 'start' ? onStart : onEnd}
          onDone={() => onOpen(null)}
        />
      )}
      {end && (
        <Chip
          label={NOT_SURE}
          onPress={() => {
            onEnd(null);
            // Also shuts the wheels, which could otherwise stay up for the end that was just
            // dropped.
            onOpen(null);
          }}
          style={{ alignSelf: 'flex-end' }}
        />
      )}
    </Card>
  );
}

type DateCellProps = {
  label: string;
  value: string;
  open: boolean;
  right?: boolean;
  /**
   * Counts only while the cell is closed; an open cell has a dark ground and uses the ink colours
   * for its text.
   */
  faint?: boolean;
  onPress: () => void;
};

/**
 * The accessibility label joins name and value, so a screen reader gets both in one go.
 */
const DateCell = ({ label, value, open, right = false, faint = false, onPress }: DateCellProps) => (
  <Press
    label={`${label}, ${value}`}
    aria-expanded={open}
    onPress={onPress}
    style={{
      flex: 1,
      alignItems: right ? 'flex-end' : 'flex-start',
      padding: space[2],
      borderRadius: radius.sm,
      backgroundColor: open ? colors.text : colors.sunk,
    }}
    pressedStyle={{ opacity: 0.7 }}
  >
    <Text variant="micro" color={open ? colors.onInkMuted : colors.textMuted}>
      {label}
    </Text>
    <Text
      variant="bodyStrong"
      numberOfLines={nameLines(2)}
      color={open ? colors.onInk : faint ? colors.textFaint : colors.text}
      style={{ textAlign: right ? 'right' : 'left' }}
    >
      {value}
    </Text>
  </Press>
);
