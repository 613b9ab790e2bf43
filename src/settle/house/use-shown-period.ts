import { useState } from 'react';
import type { SettlementRecord } from '@/core/records';
import { openingPeriodKey, settleBlocked } from '@/money/settle-periods';
import type { PeriodEntry } from './periods';

type ShownPeriod = {
  periods: [PeriodEntry, ...PeriodEntry[]];
  /** The settle-up that waits on payments. */
  open: SettlementRecord | null;
  /** The settle-up that a link names. */
  named: string | null;
  /** The periods are as they stand now, and not as they were when the user was here last. */
  fresh: boolean;
  today: string;
};

/**
 * Which period the screen shows: the one chosen, else the settle-up that waits on payments, else the open period. That
 * one comes first as soon as there is something to settle in it.
 */
export function useShownPeriod({ periods, open, named, fresh, today }: ShownPeriod) {
  const [chosen, choose] = useState(named);
  const [followed, setFollowed] = useState(named);
  if (named !== followed) {
    setFollowed(named);
    if (named) choose(named);
  }
  /** The stamp of the period on show is to drop onto its card. */
  const [stampDrops, setStampDrops] = useState(false);

  const withKey = (key: string | null) => periods.find((period) => period.key === key);
  const toSettle = !settleBlocked(open, today) && periods[0].balances.size > 0;
  const byItself = toSettle ? periods[0] : withKey(openingPeriodKey(open));
  const shown = withKey(chosen) ?? byItself ?? periods[0];
  // It stays there once it is paid up: another one in its place would take the presses that were meant for it.
  if (fresh && shown.settlement && shown.key !== chosen) choose(shown.key);

  const [seen, setSeen] = useState<Pick<SettlementRecord, 'id' | 'status'> | null>(null);
  const now = shown.settlement;
  if (fresh && (now?.id !== seen?.id || now?.status !== seen?.status)) {
    if (now && now.id === seen?.id && now.status === 'closed') setStampDrops(true);
    setSeen(now && { id: now.id, status: now.status });
  }

  return { shown, choose, stampDrops, setStampDrops };
}
