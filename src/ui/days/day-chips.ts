import { addDays, weekdayAndDate } from '@/money/dates';

/** A day to choose at once, under a label of its own. */
export type DateChip = { label: string; date: string };

export type ChipPreset = 'past' | 'soon' | 'future';

/** "Wed 4 Mar", with the year when it is not this one. */
export function pickerDateLabel(day: string, today: string): string {
  const year = day.slice(0, 4);
  const label = weekdayAndDate(day);
  return year === today.slice(0, 4) ? label : `${label} ${year}`;
}

export function presetChips(preset: ChipPreset, today: string): DateChip[] {
  const now = { label: 'Today', date: today };
  const tomorrow = { label: 'Tomorrow', date: addDays(today, 1) };
  if (preset === 'past') return [now, { label: 'Yesterday', date: addDays(today, -1) }];
  if (preset === 'soon') return [now, tomorrow];
  return [tomorrow, { label: 'In a week', date: addDays(today, 7) }];
}

/** Both bounds count as inside. */
export function inRange(day: string, min?: string, max?: string): boolean {
  return (!min || day >= min) && (!max || day <= max);
}

export const offeredChips = (chips: readonly DateChip[], min?: string, max?: string): DateChip[] =>
  chips.filter(({ date }) => inRange(date, min, max));

/** Keeps the end of a stretch of days from falling before its start; no end stays no end. */
export function untilAfter(from: string, until: string | null): string | null {
  return until !== null && until < from ? from : until;
}
