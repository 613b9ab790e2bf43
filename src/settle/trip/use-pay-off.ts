import { useEffect, useRef, useState } from 'react';
import type { SettlementRecord } from '@/core/records';
import { isPaidOff, paidJustNow } from './trip-settle-rules';

/**
 * Celebrates when the settle-up on show is paid off: before the user's eyes, or just before they came. `onPayOff` is
 * for the first case.
 */
export function usePayOff(loaded: boolean, current: SettlementRecord | null, onPayOff: () => void) {
  const [celebrating, setCelebrating] = useState(false);
  const before = useRef<{ id: string | undefined; paidOff: boolean } | null>(null);
  const paidOff = isPaidOff(current);

  useEffect(() => {
    if (!loaded) return;
    const id = current?.id;
    // Nothing is known of one that has just come on show.
    const was = before.current?.id === id ? before.current?.paidOff : undefined;
    before.current = { id, paidOff };
    if (!paidOff || was === true) return;
    if (was === false) onPayOff();
    if (was === false || (current && paidJustNow(current))) setCelebrating(true);
  }, [loaded, paidOff, current, onPayOff]);

  return { celebrating, endCelebration: () => setCelebrating(false) };
}
