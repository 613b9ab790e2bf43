/*
 * Two day pickers for the span of a trip, which report both ends together through one onChange.
 * Moving the start sends the end through untilAfter, so the caller gets a matching pair in a
 * single call. An open end is null, and its picker then stands at the start day with "No end"
 * selected.
 */
import { View } from 'react-native';
import { Group, space } from '@/ui';
import { DatePicker, untilAfter } from '@/ui/days';

type TripDatesProps = {
  start: string;
  end: string | null;
  onChange: (start: string, end: string | null) => void;
};

/** The trip's first and last day; the end never lies before the start, and may stay open. */
export const TripDates = ({ start, end, onChange }: TripDatesProps) => (
  <Group title="Dates">
    <View style={{ gap: space[4], padding: space[4] }}>
      <DatePicker
        label="From"
        chips="soon"
        value={start}
        onChange={(day) => onChange(day, untilAfter(day, end))}
      />
      <DatePicker
        label="Until"
        chips="future"
        value={end ?? start}
        minimumDate={start}
        none={{ label: 'No end', selected: end === null, onSelect: () => onChange(start, null) }}
        onChange={(day) => onChange(start, day)}
      />
    </View>
  </Group>
);
