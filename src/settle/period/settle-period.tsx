/*
 * Shows one period in one of two forms, chosen by `stage`. An open one is built here from its
 * expenses and balances: the total, who paid, and the categories. Any other stage goes to
 * `SettledView`, with the totals worked out here from the same balances. `expenses` matters to the
 * open form only; the locked one counts by `expenseCount`.
 */
import type { GroupBalances } from '@/core/groups/balances';
import type { ExpenseRecord } from '@/core/records';
import type { SettleStage } from '@/money/settle-periods';
import { colors, EmptyState, space, Text } from '@/ui';
import { holdsPayments, totalSpentCents } from '../totals';
import { ChipInCard } from './chip-in-card';
import { PeriodPill, StatusPill } from './pills';
import { SettledView, type SettledViewProps } from './settled-view';
import { TotalSpent } from './total-spent';
import { WhereItWent } from './where-it-went';

/**
 * The two omitted props are derived from `balances` below, so a caller cannot pass figures that
 * disagree with them.
 */
type SettlePeriodProps = Omit<SettledViewProps, 'totalCents' | 'people'> & {
  stage: SettleStage;
  /** Those of the open period. */
  expenses: readonly ExpenseRecord[];
  balances: GroupBalances;
  /** Show what a person paid, what a category holds, or everything. */
  onOpenPerson: (userId: string) => void;
  onOpenCategory: (category: string) => void;
  onOpenAll: () => void;
  /** What to say when nothing was logged. */
  empty: { title: string; hint: string };
};

/**
 * Serves as the hint when a reopened period has no expenses, and as a caption under the chip-in
 * card when it has some.
 */
const STILL_COUNT = 'Payments made before this period was reopened still count.';

/** One period of a house or trip, open or locked in. */
export function SettlePeriod({
  stage,
  expenses,
  balances,
  onOpenPerson,
  onOpenCategory,
  onOpenAll,
  empty,
  ...settled
}: SettlePeriodProps) {
  const { title, onTitlePress, who, isTrip, stamp, children } = settled;
  // `people` counts every entry in the balances, including those who paid nothing.
  const totals = { totalCents: totalSpentCents(balances), people: balances.size };
  if (stage !== 'open') {
    // Set after the spread so that it replaces the caller's date: at a stage that is neither open
    // nor closed the date is dropped, and the pill does not claim that the period is closed.
    const closedOn = stage === 'closed' ? settled.closedOn : null;
    return <SettledView {...settled} {...totals} closedOn={closedOn} />;
  }
  // An open period whose balances already hold payments counts as reopened. Without expenses, this
  // also replaces the caller's `empty` texts.
  const reopened = holdsPayments(balances);
  return (
    <>
      <PeriodPill
        label={title}
        onPress={onTitlePress}
        status={<StatusPill label="Open" tone="accent" tall />}
      />
      {expenses.length === 0 ? (
        <EmptyState
          ghost="rows"
          badge="0"
          {...(reopened ? { title: 'No expenses', hint: STILL_COUNT } : empty)}
        />
      ) : (
        <>
          <TotalSpent {...totals} expenses={expenses.length} currency={who.currency} stamp={stamp} />
          {balances.size > 0 && <ChipInCard who={who} balances={balances} onOpen={onOpenPerson} />}
          {reopened && (
            <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[2] }}>
              {STILL_COUNT}
            </Text>
          )}
          <WhereItWent
            expenses={expenses}
            groupType={isTrip ? 'trip' : 'house'}
            currency={who.currency}
            onOpen={onOpenCategory}
            onOpenAll={onOpenAll}
          />
        </>
      )}
      {children}
    </>
  );
}
