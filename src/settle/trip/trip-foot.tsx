import type { GroupBalances } from '@/core/groups/balances';
import type { ExpenseRecord, GroupRecord, SettlementRecord } from '@/core/records';
import type { SettleStage } from '@/money/settle-periods';
import { minTransfers } from '@/money/transfers';
import { HoldCommit } from '../hold/hold-commit';
import type { SettlePeople } from '../people';
import type { SettleFoot } from '../period/settle-frame';
import { lockInNotes } from '../settlements/lock-in-notes';
import { balanceMap } from '../settlements/settlement-data';
import { endableFrom, endCaption, lockInCaption, notYetCaption, stillToPay } from './trip-settle-rules';
import type { useTripMoneySteps } from './use-trip-money-steps';

type TripFoot = {
  trip: GroupRecord;
  stage: SettleStage;
  /** Of the open period. */
  expenses: readonly ExpenseRecord[];
  /** Those before. */
  settlements: readonly SettlementRecord[];
  /** Unanswered requests to change one of the expenses. */
  requests: number;
  today: string;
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
  expenses,
  settlements,
  requests,
  today,
  balances,
  who,
  organises,
  steps,
}: TripFoot): SettleFoot | null {
  const expenseCount = expenses.length;
  // The next control comes once it can be held: pressed while the screen still catches up, it would stay silent.
  const ending = steps.running === 'TRIP ENDED';
  if (trip.status !== 'active' && !ending) {
    if (stage !== 'open' || expenseCount === 0) return null;
    const isSquare = minTransfers(balanceMap(balances)).length === 0;
    return {
      caption:
        lockInNotes({ settlements, requests, currency: trip.currency, today }) +
        lockInCaption(expenseCount, isSquare),
      children: (
        <HoldCommit
          key="settle"
          label="Hold to settle"
          doneLabel="Settled"
          icon="checkmark-done"
          loading={steps.running !== null}
          done={steps.done}
          onCommit={() => void steps.lockIn()}
        />
      ),
    };
  }
  // A trip that was reopened shows its settle-up, and has to be ended once more.
  if (!organises && !ending) {
    if (stage !== 'open') return null;
    const from = endableFrom(trip.settings, expenses);
    if (!from || today < from) return { caption: notYetCaption(from) };
  }
  return {
    caption: endCaption(expenseCount, stillToPay(balances, who.label), organises),
    children: (
      <HoldCommit
        key="end"
        label="Hold to end trip"
        doneLabel="Trip ended"
        icon="flag-outline"
        loading={steps.running !== null}
        done={steps.done}
        onCommit={() => void steps.end()}
      />
    ),
  };
}
