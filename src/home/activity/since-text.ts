import { addDays, todayStr } from '@/money/dates';
import { rowDate } from '@/money/row-text';

/** Since when the open period runs: "Today", "Since 5 Mar". */
export function sinceText(since: string | null, today = todayStr()): string {
  if (!since) return 'All time';
  if (since === today) return 'Today';
  if (since === addDays(today, -1)) return 'Since yesterday';
  return `Since ${rowDate(since)}`;
}
