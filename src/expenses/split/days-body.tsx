/*
 * Shows the period of a bill and, for each person, the days at home and what they pay for them. A
 * saved bill states its period as text, while a new one gets two date pickers that report through
 * `onPeriod`. Nothing is kept here: a picked date goes up to the parent, and days, shares and
 * limits are drawn again from the props that come back.
 */
import { type StyleProp, type TextStyle, View } from 'react-native';
import { prettyDate, todayStr } from '@/money/dates';
import type { NameOf } from '@/money/person-labels';
import type { Cover } from '@/money/rounding';
import { plural } from '@/money/text';
import { colors, space, Text } from '@/ui';
import { DatePicker } from '@/ui/days';
import { ListCard, PersonLine } from '@/ui/form';
import type { PersonFace } from '@/ui/people';
import { latestPeriodDay, latestPeriodEnd, periodEndFor } from './service-period';
import { coverText } from './split-sheet';

type DaysBodyProps = {
  /** A saved bill keeps its period. */
  original: boolean;
  periodStart: string;
  periodEnd: string;
  /**
   * A field that is left out has not changed: picking the end sends `end` alone, while picking the
   * start sends both.
   */
  onPeriod: (period: { start?: string; end?: string }) => void;
  periodDays: number;
  /** Days of the period that are still to come. */
  periodAhead: number;
  people: readonly string[];
  /** Null while nobody knows yet. */
  daysOf: (userId: string) => number | null;
  split: ReadonlyMap<string, number> | null;
  cover: Cover | null;
  faceOf: (userId: string) => PersonFace;
  labelOf: NameOf;
  money: (cents: number) => string;
};

/** The split of a bill by the days that everybody was home. */
export function DaysBody(props: DaysBodyProps) {
  const { people, daysOf, split, cover, faceOf, labelOf, money } = props;
  return (
    <View style={{ marginTop: space[4] }}>
      {props.original ? <SavedPeriod {...props} /> : <PeriodPicker {...props} />}
      <ListCard>
        {people.map((id, index) => {
          // Null and 0 differ: null shows a dash and the waiting caption, while 0 is a known
          // answer that dims the row.
          const days = daysOf(id);
          const share = split?.get(id);
          // A share of 0 is still shown, since only a missing one is skipped. The filter drops
          // whichever part is absent or empty, so that no separator is left dangling.
          const caption =
            days === null
              ? 'Working out days…'
              : [share !== undefined && money(share), coverText(cover, id)].filter(Boolean).join(' · ');
          return (
            <PersonLine
              key={id}
              person={{ face: faceOf(id), label: labelOf(id) }}
              first={index === 0}
              dim={days === 0}
              caption={caption}
            >
              <Text variant="bodyStrong" tabular color={days === 0 ? colors.textMuted : colors.text}>
                {days === null ? '—' : plural(days, 'day')}
              </Text>
            </PersonLine>
          );
        })}
      </ListCard>
      <Note text="Days come from Away. Log an absence to change them." style={{ marginTop: space[3] }} />
    </View>
  );
}

function SavedPeriod({ periodStart, periodEnd, periodDays }: DaysBodyProps) {
  return (
    <Note text={`${prettyDate(periodStart)} – ${prettyDate(periodEnd)} · ${plural(periodDays, 'day')}`} />
  );
}

/**
 * A new start is sent together with an end worked out for it, so the parent can set both at once.
 * The end in turn can't be picked before the start.
 */
function PeriodPicker({ periodStart, periodEnd, periodDays, periodAhead, onPeriod }: DaysBodyProps) {
  // Read once per render, so that the limits of both pickers and the new end go by the same day.
  const today = todayStr();
  return (
    <View style={{ gap: space[3] }}>
      <DatePicker
        label="From"
        chips="none"
        trigger="icon"
        value={periodStart}
        maximumDate={latestPeriodDay(today)}
        onChange={(start) => onPeriod({ start, end: periodEndFor(start, periodEnd, today) })}
      />
      <DatePicker
        label="To"
        chips="none"
        trigger="icon"
        value={periodEnd}
        minimumDate={periodStart}
        maximumDate={latestPeriodEnd(periodStart, today)}
        onChange={(end) => onPeriod({ end })}
      />
      <Note text={plural(periodDays, 'day')} />
      {periodAhead > 0 && (
        <Note
          text={`Includes ${plural(periodAhead, 'day')} ahead. If anyone logs time away before you settle up, Hovi offers to re-split.`}
        />
      )}
    </View>
  );
}

function Note({ text, style }: { text: string; style?: StyleProp<TextStyle> }) {
  return (
    <Text variant="caption" tabular color={colors.textMuted} style={style}>
      {text}
    </Text>
  );
}
