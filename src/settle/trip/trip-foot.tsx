import type { GroupBalances } from '@/core/groups/balances';
import type { GroupRecord } from '@/core/records';
import type { SettleStage } from '@/money/settle-periods';
import { minTransfers } from '@/money/transfers';
import { HoldCommit } from '../hold/hold-commit';
import type { SettlePeople } from '../people';
import type { SettleFoot } from '../period/settle-frame';
import { balanceMap } from '../settlements/settlement-data';
import { endCaption, lockInCaption, stillToPay } from './trip-settle-rules';
import type { useTripMoneySteps } from './use-trip-money-steps';

type TripFoot = {
  trip: GroupRecord;
  stage: SettleStage;
  /** Expenses of the open period. */
  expenseCount: number;
  balances: GroupBalances;
  who: SettlePeople;
  /** The viewer is the trip's organiser. */
  organises: boolean;
  steps: ReturnType<typeof useTripMoneySteps>;
};

/** The next step of the trip's money: its organiser ends it, and then anybody settles up. */
export function tripFoot({
  trip,
  stage,
  expenseCount,
  balances,
  who,
  organises,
  steps,
}: TripFoot): SettleFoot | null {
  // The next control comes once it can be held: pressed while the screen still catches up, it would stay silent.
  const ending = steps.running === 'TRIP ENDED';
  if (trip.status !== 'active' && !ending) {
    if (stage !== 'open' || expenseCount === 0) return null;
    const isSquare = minTransfers(balanceMap(balances)).length === 0;
    return {
      caption: lockInCaption(expenseCount, isSquare),
      children: (
        <HoldCommit
          key="settle"
          label="Hold to settle"
          doneLabel="Settled"
          icon="checkmark-done"
          loading={steps.running !== null}
          onCommit={() => void steps.lockIn()}
        />
      ),
    };
  }
  // A trip that was reopened shows its settle-up, and has to be ended once more.
  if (!organises) return stage === 'open' ? { caption: 'Waiting for the organiser to end the trip.' } : null;
  return {
    caption: endCaption(expenseCount, stillToPay(balances, who.label)),
    children: (
      <HoldCommit
        key="end"
        label="Hold to end trip"
        doneLabel="Trip ended"
        icon="flag-outline"
        loading={steps.running !== null}
        onCommit={() => void steps.end()}
      />
    ),
  };
}
