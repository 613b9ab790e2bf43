/*
 * Tests the picker with the native dialog mocked: opening it shows nothing, and the tests call the
 * handlers it was given, as the dialog would. Days and open states go into one list, so their
 * order is checked as well.
 */
import { DateTimePickerAndroid } from '@react-native-community/datetimepicker';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { addDays, todayStr } from '@/money/dates';
import { DatePicker, type DatePickerProps } from '.';

jest.mock('@react-native-community/datetimepicker', () => ({
  DateTimePickerAndroid: { open: jest.fn(), dismiss: jest.fn() },
}));

/**
 * The options of the latest opening, which hold its value, bounds and handlers.
 */
const dialog = () => jest.mocked(DateTimePickerAndroid.open).mock.lastCall![0];
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));

/** Everything that the picker told its caller, in order. */
async function open(props: Partial<DatePickerProps> = {}) {
  // Strings in it are chosen days, booleans are open states.
  const told: unknown[] = [];
  const picker = (value: string) => (
    <DatePicker
      value={value}
      onChange={(day) => told.push(day)}
      onOpenChange={(isOpen) => told.push(isOpen)}
      {...props}
    />
  );
  await render(picker(todayStr()));
  return { told, show: (day: string) => screen.rerender(picker(day)) };
}

test('a chip chooses its day and closes the picker', async () => {
  const { told } = await open({ maximumDate: todayStr() });
  await press('Yesterday');
  expect(told).toEqual([addDays(todayStr(), -1), false]);
  // The chosen day was only reported. The value passed in is still today, so that chip stays
  // selected.
  expect(screen.getByRole('button', { name: 'Today' })).toBeSelected();
});

test('the dialog opens once, on the day, within its bounds', async () => {
  const { told, show } = await open({
    label: 'Paid on',
    minimumDate: '2024-04-01',
    maximumDate: '2024-10-06',
  });
  await show('2024-10-06');
  const pill = screen.getByRole('button', { name: 'Paid on, Sun 6 Oct 2024. Pick another date' });
  expect(pill).toBeSelected();
  await fireEvent.press(pill);
  // A new render while the dialog is open must not open a second one.
  await show('2024-10-06');
  expect(DateTimePickerAndroid.open).toHaveBeenCalledTimes(1);
  // The day is handed over at noon, and the upper bound is the last second of its day, so that day
  // itself can be chosen.
  expect(dialog()).toMatchObject({
    value: new Date(2024, 9, 6, 12),
    minimumDate: new Date(2024, 3, 1),
    maximumDate: new Date(2024, 9, 6, 23, 59, 59),
  });
  // Half past midnight local time must still give 7 April, whatever the time zone.
  await act(() => dialog().onValueChange!({} as never, new Date(2024, 3, 7, 0, 30)));
  // The closing is told before the day, the other way round than with a chip.
  expect(told).toEqual([true, false, '2024-04-07']);
  expect(pill).toBeCollapsed();

  await fireEvent.press(pill);
  await act(() => dialog().onDismiss!());
  expect(told.slice(3)).toEqual([true, false]);
});

// The value is still today here, but `none.selected` outweighs it. The icon trigger gives way too,
// as the chip for no day needs the chip form.
test('without a day, only the chip for that is chosen', async () => {
  const onSelect = jest.fn();
  await open({
    accessibilityLabel: 'Until',
    trigger: 'icon',
    none: { label: 'No end', selected: true, onSelect },
  });
  expect(screen.getByRole('button', { name: 'Today' })).not.toBeSelected();
  expect(screen.getByRole('button', { name: 'Until, no date set. Pick another date' })).not.toBeSelected();
  expect(screen.getByText('Pick a date')).toBeTruthy();
  await press('No end');
  expect(onSelect).toHaveBeenCalledTimes(1);
});

test('what was today is yesterday once midnight has passed', async () => {
  jest.useFakeTimers({ now: new Date(2026, 2, 5, 22) });
  await open();
  expect(screen.getByRole('button', { name: 'Today' })).toBeSelected();
  // Timers stand still while the phone sleeps.
  jest.setSystemTime(new Date(2026, 2, 6, 8));
  // The clock has jumped without firing timers; within a minute of timer time the picker must
  // notice the new day.
  await act(() => jest.advanceTimersByTime(60_000));
  expect(screen.getByRole('button', { name: 'Yesterday' })).toBeSelected();
  jest.useRealTimers();
});
