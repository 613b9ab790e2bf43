import { useEffect, useRef } from 'react';
import type { SettlementRecord } from '@/core/records';
import { readyToClose } from '@/money/settle-periods';
import { useSteady } from '@/ui/base/use-steady';
import { closeSettlement } from './settlement-data';

/** Closes a settle-up as soon as every payment is done, once; a close that fails is tried again with the next change. */
export function useAutoClose(settlement: SettlementRecord | null, onClosed: () => void): void {
  const tried = useRef<string | null>(null);
  const closed = useSteady(onClosed);
  useEffect(() => {
    if (!settlement || !readyToClose(settlement) || tried.current === settlement.id) return;
    tried.current = settlement.id;
    closeSettlement(settlement).then(closed, () => {
      tried.current = null;
    });
  }, [settlement, closed]);
}
