/*
 * Checks the limits on a purchase moment, its way to a stored instant and back, and its label.
 */
import { guardMoment, momentOf, purchaseIso, timeLabel } from './purchase-moment';

// The current minute itself still counts, since only a later time is dropped. A future day loses
// its time too, even 01:00.
test.each([
  ['2025-03-04', '23:59', '2025-03-04', null],
  ['2025-03-04', '10:00', '2025-03-04', '10:00'],
  ['2025-03-04', null, '2025-03-04', null],
  ['2025-03-03', '23:59', '2025-03-03', '23:59'],
  ['2025-03-05', '01:00', null, null],
  [null, '01:00', null, null],
])('at 10:00 on 4 March, %s at %s counts as %s at %s', (date, time, day, hour) => {
  expect(guardMoment(date, time, '2025-03-04', '10:00')).toEqual({ date: day, time: hour });
});

test('a stored moment comes back as it was, except midnight and another day', () => {
  // Writing and reading both use local time, so the hour survives the conversion to UTC.
  const back = (date: string, time: string | null) =>
    momentOf('2025-03-04', purchaseIso({ date, time })).time;
  expect(back('2025-03-04', '13:05')).toBe('13:05');
  expect(back('2025-03-04', '00:00')).toBeNull();
  expect(back('2025-03-05', '13:05')).toBeNull();
  expect(back('2025-03-04', null)).toBeNull();
  expect(momentOf('2025-03-04', 'no time').time).toBeNull();
});

test('moments are written for people', () => {
  expect(['00:05', '09:30', '12:00', '13:05', '23:59'].map(timeLabel)).toEqual([
    '12:05 am',
    '9:30 am',
    '12:00 pm',
    '1:05 pm',
    '11:59 pm',
  ]);
});
