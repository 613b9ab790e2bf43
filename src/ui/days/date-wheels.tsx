import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { useEffect, useRef } from 'react';
import { dateStr } from '@/money/dates';

export type DateWheelsProps = {
  value: string;
  /** No day is chosen yet; `value` is where the chooser begins. */
  empty?: boolean;
  onChange: (day: string) => void;
  /** The chooser has closed, with or without a choice. */
  onDone: () => void;
  minimumDate?: string;
  maximumDate?: string;
};

/** The phone's date dialog, open for as long as this is drawn. */
export function DateWheels(props: DateWheelsProps) {
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });

  // Opened by hand and once: the library's component opens its dialog anew whenever a callback changes.
  useEffect(() => {
    const { value, minimumDate, maximumDate } = latest.current;
    DateTimePickerAndroid.open({
      mode: 'date',
      // At noon no change of the clocks can move the day.
      value: new Date(`${value}T12:00:00`),
      minimumDate: minimumDate ? new Date(`${minimumDate}T00:00:00`) : undefined,
      maximumDate: maximumDate ? new Date(`${maximumDate}T23:59:59`) : undefined,
      onValueChange: (_event, date) => {
        latest.current.onDone();
        latest.current.onChange(dateStr(date));
      },
      onDismiss: () => latest.current.onDone(),
    });
    return () => void DateTimePickerAndroid.dismiss('date');
  }, []);

  return null;
}
