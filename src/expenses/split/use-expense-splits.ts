import { useEffect, useMemo, useRef, useState } from 'react';
import { fetchPeriodStart } from '@/core/expenses/open-period';
import { fetchPresence } from '@/core/expenses/presence';
import { todayStr } from '@/money/dates';
import {
  type AmountsState,
  amountsKeyOf,
  amountsSplit,
  amountsState,
  NO_AMOUNTS,
} from '@/money/per-person-amounts';
import { amountsTies } from '@/money/rounding';
import type { SplitMethod } from '@/money/split-words';
import type { StoredExpense } from '../stored-expense';
import { editPeriod, type SplitPrefill } from './saved-split';
import { periodEndFor } from './service-period';
import type { Weights } from './share-weights';
import { useSplitAmounts } from './use-split-amounts';

/** Without its days a bill can't be saved, and nothing else would ask for them again. */
const NEXT_TRY_MS = 3000;

type Input = {
  original: StoredExpense | null;
  /** What the form opens with: that expense, or one that could not be saved. */
  first: StoredExpense | null;
  /** How it was split. */
  prefill: SplitPrefill | null;
  memberIds: readonly string[];
  /** Puts people in the form's order. */
  inOrder: (ids: readonly string[]) => string[];
  storedTotal: number;
  /** Decides who covers the rounding for as long as the form is open. */
  seed: string;
  isTrip: boolean;
  houseId: string;
  totalCents: number;
  /** What of it belongs to people who have left. */
  keptCents: number;
};

export type ExpenseSplits = ReturnType<typeof useExpenseSplits>;

/** Everything that the member has said about the split. Each method keeps its part while another one is tried. */
export function useExpenseSplits(input: Input) {
  const { prefill, memberIds, inOrder, storedTotal, seed, totalCents, keptCents } = input;
  const restCents = Math.max(0, totalCents - keptCents);
  const amountsTable = inOrder(memberIds);
  const [openedTable] = useState(amountsTable);
  const [method, changeMethod] = useState<SplitMethod>(prefill?.method ?? 'equal');
  const [outIds, setOutIds] = useState<readonly string[]>(prefill?.outIds ?? []);
  const [weights, setWeights] = useState<Weights>(prefill?.weights ?? {});
  const [amountsHeld, setAmountsHeld] = useState(() => firstAmounts(prefill, storedTotal, amountsTable));
  const [openedAmounts] = useState(amountsHeld);
  const [byItemOpen, setByItemOpen] = useState<'shared' | null>(null);
  const [byItemShared, setByItemShared] = useState<readonly string[] | null>(prefill?.byItemShared ?? null);
  /** The member has chosen a method, so that nothing else may. */
  const methodChosen = useRef(false);

  const ties = useMemo(() => amountsTies(seed), [seed]);
  const amountsUi = useSplitAmounts({
    state: amountsHeld,
    setState: setAmountsHeld,
    table: amountsTable,
    totalCents: restCents,
    // Nobody comes into a saved expense meanwhile, and whoever leaves keeps their share of it.
    forKey: amountsKeyOf(totalCents, input.original ? openedTable : amountsTable),
    isStored: input.first !== null,
    ties,
  });
  const shownAmounts = Object.fromEntries(amountsTable.map((id, index) => [id, amountsUi.cents[index] ?? 0]));
  const sharing = input.original ? byItemShared : byItemShared?.filter((id) => memberIds.includes(id));
  const byItemParticipants = sharing ?? memberIds;

  return {
    method,
    /** By itself, as a photo's lines do: whoever was left out stays out of them. */
    setMethod(next: SplitMethod) {
      if (outIds.length) setByItemShared(byItemShared ?? memberIds.filter((id) => !outIds.includes(id)));
      changeMethod(next);
    },
    methodChosen,
    chooseMethod(next: SplitMethod) {
      methodChosen.current = true;
      amountsUi.commitTyping();
      changeMethod(next);
    },
    outIds,
    setOutIds,
    weights,
    setWeights,
    amountsHeld,
    openedAmounts,
    amountsUi,
    amounts: amountsSplit(restCents, memberIds, shownAmounts),
    byItemOpen,
    setByItemOpen,
    byItemParticipants,
    setByItemShared,
    ...useDaysSplit(input, method),
  };
}

/** The time that a bill is for, and how many of its days everybody was home. */
function useDaysSplit({ first, isTrip, houseId }: Input, method: SplitMethod) {
  const today = todayStr();
  const [period, setPeriod] = useState(() =>
    first ? editPeriod(first) : { start: `${today.slice(0, 7)}-01`, end: today },
  );
  const chosen = useRef(false);
  const { start, end } = period;
  const periodKey = `${start}|${end}`;

  // A new bill begins where the last settle-up ended, unless the member has said otherwise meanwhile.
  const looksUpStart = !first && !isTrip;
  useEffect(() => {
    if (!looksUpStart) return;
    let current = true;
    fetchPeriodStart(houseId).then(
      (start) => {
        if (!current || !start || chosen.current) return;
        setPeriod((held) => ({ start, end: periodEndFor(start, held.end, todayStr()) }));
      },
      () => {},
    );
    return () => {
      current = false;
    };
  }, [looksUpStart, houseId]);

  const [presence, setPresence] = useState<{ key: string; days: Map<string, number> } | null>(null);
  const [presenceFailed, setPresenceFailed] = useState(false);
  const needed = method === 'days' && !isTrip;
  useEffect(() => {
    if (!needed) return;
    let current = true;
    let next: ReturnType<typeof setTimeout> | undefined;
    setPresenceFailed(false);
    const load = () =>
      fetchPresence(houseId, start, end).then(
        (days) => {
          if (!current) return;
          setPresence({ key: `${start}|${end}`, days });
          setPresenceFailed(false);
        },
        () => {
          if (!current) return;
          setPresenceFailed(true);
          next = setTimeout(load, NEXT_TRY_MS);
        },
      );
    void load();
    return () => {
      current = false;
      clearTimeout(next);
    };
  }, [needed, houseId, start, end]);

  return {
    periodStart: start,
    periodEnd: end,
    choosePeriod(next: { start?: string; end?: string }) {
      chosen.current = true;
      setPeriod((held) => ({ ...held, ...next }));
    },
    /** Days at home of those who were away; null until they are known for this very period. */
    daysHome: presence?.key === periodKey ? presence.days : null,
    presenceFailed,
  };
}

function firstAmounts(
  prefill: SplitPrefill | null,
  storedTotal: number,
  table: readonly string[],
): AmountsState {
  const saved = prefill?.amountsCents;
  if (!saved) return NO_AMOUNTS;
  const cents = table.map((id) => saved[id] ?? 0);
  return amountsState(amountsKeyOf(storedTotal, table), table, cents, []);
}
