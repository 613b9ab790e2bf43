import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useEffect, useRef } from 'react';
import { timeOf } from '@/money/purchase-moment';

export type TimeWheelsProps = {
  /** "13:05" */
  value: string;
  onChange: (time: string) => void;
  /** The chooser has closed, with or without a choice. */
  onDone: () => void;
  /** The last time to offer. The phone's dialog knows no such bound: check what it answers. */
  maximumTime?: string;
};

/** The phone's time dialog, open for as long as this is drawn. */
export function TimeWheels(props: TimeWheelsProps) {
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  useEffect(() => {
    DateTimePickerAndroid.open({
      mode: 'time',
      value: new Date(`2025-01-01T${latest.current.value}:00`),
      onValueChange: (_event, date) => {
        latest.current.onDone();
        latest.current.onChange(timeOf(date));
      },
      onDismiss: () => latest.current.onDone(),
    });
    return () => void DateTimePickerAndroid.dismiss('time');
  }, []);

  return null;
}
