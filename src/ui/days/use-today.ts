import { useEffect, useState } from 'react';
import { todayStr } from '@/money/dates';

/** Today, which is another day once midnight has passed over an open screen. */
export function useToday(): string {
  const [today, setToday] = useState(() => todayStr());
  // biome-ignore lint/correctness/useExhaustiveDependencies: each day has its own midnight
  useEffect(() => {
    const timer = setTimeout(() => setToday(todayStr()), new Date().setHours(24, 0, 1, 0) - Date.now());
    return () => clearTimeout(timer);
  }, [today]);
  return today;
}
