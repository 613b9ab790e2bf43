/** Fixed, so that labels read the same on every phone. */
export const MONTHS: readonly string[] = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

export const SHORT_MONTHS = MONTHS.map((month) => month.slice(0, 3));
