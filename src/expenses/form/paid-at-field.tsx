import { useState } from 'react';
import { View } from 'react-native';
import { momentPickerDate, nowMoment, type PurchaseMoment, timeLabel } from '@/money/purchase-moment';
import { space } from '@/ui';
import { DateWheels, PickerPill, pickerDateLabel, TimeWheels, useToday } from '@/ui/days';

type Moment = PurchaseMoment<string>;
type PaidAtFieldProps = {
  label: string;
  value: Moment;
  onChange: (moment: Moment) => void;
  onDateOpenChange?: (open: boolean) => void;
};

/** The day and the time of a purchase; neither goes beyond now. */
export function PaidAtField({ label, value, onChange, onDateOpenChange }: PaidAtFieldProps) {
  const [wheel, setWheel] = useState<'date' | 'time' | null>(null);
  const { date, time } = value;
  const today = useToday();
  const day = pickerDateLabel(date, today);

  const open = (next: 'date' | 'time' | null) => {
    if ((wheel === 'date') !== (next === 'date')) onDateOpenChange?.(next === 'date');
    setWheel(next);
  };
  const toggle = (which: 'date' | 'time') => open(wheel === which ? null : which);
  const choose = (moment: Moment) =>
    onChange(momentPickerDate(moment).getTime() > Date.now() ? nowMoment() : moment);

  return (
    <View style={{ gap: space[3] }}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: space[2] }}>
        <PickerPill
          icon="calendar-outline"
          text={day}
          open={wheel === 'date'}
          lit={false}
          accessibilityLabel={`${label}, ${day}. Change the date`}
          onPress={() => toggle('date')}
        />
        <PickerPill
          icon="time-outline"
          text={time ? timeLabel(time) : 'Add a time'}
          open={wheel === 'time'}
          lit={false}
          accessibilityLabel={`${label}, at ${time ? timeLabel(time) : 'no time set'}. Change the time`}
          onPress={() => toggle('time')}
        />
      </View>
      {wheel === 'date' && (
        <DateWheels
          value={date}
          maximumDate={today}
          onDone={() => open(null)}
          onChange={(next) => choose({ date: next, time: time ?? nowMoment().time })}
        />
      )}
      {wheel === 'time' && (
        <TimeWheels
          value={time ?? '12:00'}
          maximumTime={date === today ? nowMoment().time : undefined}
          onDone={() => open(null)}
          onChange={(next) => choose({ date, time: next })}
        />
      )}
    </View>
  );
}
