import type { GroupRecord, SettlementRecord } from '@/core/records';
import { blockedCaption } from '@/money/settle-labels';
import { openingPeriodKey, settleBlocked, waitedFor } from '@/money/settle-periods';
import { plural } from '@/money/text';
import { minTransfers } from '@/money/transfers';
import { Button } from '@/ui';
import { HoldCommit } from '../hold/hold-commit';
import type { SettleFoot } from '../period/settle-frame';
import { lockInNotes } from '../settlements/lock-in-notes';
import { balanceMap } from '../settlements/settlement-data';
import { holdsPayments } from '../totals';
import { type PeriodEntry, periodTitle } from './periods';
import type { useHouseSteps } from './use-house-steps';

type HouseFoot = {
  group: GroupRecord;
  shown: PeriodEntry;
  periods: readonly PeriodEntry[];
  /** The settle-up that waits on payments. */
  open: SettlementRecord | null;
  /** Unanswered requests to change an expense of the open period. */
  requests: number;
  today: string;
  /** The periods are as they stand now. */
  fresh: boolean;
  steps: ReturnType<typeof useHouseSteps>;
  choose: (key: string) => void;
};

/** The way to settle the open period, or why there is none. */
export function houseFoot({
  group,
  shown,
  periods,
  open,
  requests,
  today,
  fresh,
  steps,
  choose,
}: HouseFoot): SettleFoot | null {
  const { settlement, balances, expenses } = shown;
  // A trip is settled on its own screen, once it has ended.
  const runningTrip = group.type === 'trip' && group.status === 'active';
  if (settlement || balances.size === 0 || runningTrip) return null;
  const waiting = periods.find(({ key }) => key === openingPeriodKey(open));
  if (open && waiting && settleBlocked(open, today)) {
    // One of the same day would be called as the open period is.
    const range = periodTitle(waiting) === periodTitle(shown) ? 'the last settle-up' : periodTitle(waiting);
    return {
      caption: blockedCaption(range, waitedFor(open)),
      children: <Button title={`Go to ${range}`} variant="ghost" small onPress={() => choose(waiting.key)} />,
    };
  }
  if (!holdsPayments(balances) && minTransfers(balanceMap(balances)).length === 0) {
    return { caption: 'Everyone is square, so there’s nothing to settle.' };
  }
  const { length } = expenses;
  const locked =
    length > 0 ? ` The ${plural(length, 'expense')} here ${length === 1 ? 'is' : 'are'} locked in.` : '';
  const settlements = periods.flatMap((period) => period.settlement ?? []);
  return {
    caption: `${lockInNotes({ settlements, requests, currency: group.currency, today })}Everyone in the house sees the result. Anything added after this goes in the next period.${locked}`,
    children: (
      <HoldCommit
        label="Hold to settle"
        doneLabel="Settled"
        icon="checkmark-done"
        loading={steps.lockingIn}
        done={steps.lockedIn}
        disabled={!fresh}
        onCommit={() => void steps.lockIn()}
      />
    ),
  };
}
