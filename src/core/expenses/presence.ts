import { supabase } from '@/core/backend/client';
import { type AwayRange, awayEndsOnOrAfter, daysAwayWithinPeriod, inclusiveDays } from '@/money/days-away';
import type { AbsenceRange } from '@/money/resplit-by-days';

const absencesSince = (houseId: string, day: string) =>
  supabase
    .from('absences')
    .select('user_id, away_start, away_end')
    .eq('house_id', houseId)
    .or(awayEndsOnOrAfter(day));

/** Absences that reach up to the day or beyond. */
export async function fetchAbsencesSince(houseId: string, day: string): Promise<AbsenceRange[]> {
  return (await absencesSince(houseId, day).throwOnError()).data;
}

/** Days at home of everybody who was away in the period; whoever is missing was home all the time. */
export async function fetchPresence(
  houseId: string,
  start: string,
  end: string,
): Promise<Map<string, number>> {
  const { data } = await absencesSince(houseId, start).lte('away_start', end).throwOnError();
  const away = new Map<string, AwayRange[]>();
  for (const { user_id, away_start, away_end } of data) {
    away.set(user_id, [...(away.get(user_id) ?? []), { start: away_start, end: away_end }]);
  }
  const days = inclusiveDays(start, end);
  const atHome = (ranges: AwayRange[]) => Math.max(0, days - daysAwayWithinPeriod({ start, end }, ranges));
  return new Map([...away].map(([userId, ranges]) => [userId, atHome(ranges)]));
}
