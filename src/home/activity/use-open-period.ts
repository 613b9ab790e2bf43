import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { thisMoment } from '@/core/data/focus-cache';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchOpenExpensesAfter, fetchOpenPeriodFirst, OPEN_PAGE } from '@/core/expenses/open-period';
import { forgetMissing } from '@/core/expenses/sent-expenses';
import type { ExpenseRecord } from '@/core/records';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';

type FirstPage = Awaited<ReturnType<typeof fetchOpenPeriodFirst>>;

/** Further expenses; they count only beside the first page that they were loaded for. */
type Further = { base: FirstPage; rows: ExpenseRecord[]; done: boolean };

const NONE: ExpenseRecord[] = [];

/** The house's open period, loaded page by page; a reload brings back as much as was there. */
export function useOpenPeriod(houseId: string, userId: string) {
  const depth = useRef(OPEN_PAGE);
  const first = useFocusData(
    async () => {
      const began = thisMoment();
      const page = await fetchOpenPeriodFirst(houseId, Math.max(OPEN_PAGE, depth.current));
      await forgetMissing(userId, houseId, began, page.expenses);
      return page;
    },
    [houseId, userId],
    {
      cacheKey: `activity-open:${userId}:${houseId}`,
      persist: ({ expenses = [], total = 0, count = 0, since = null }) => ({
        expenses,
        total,
        count,
        since,
      }),
      longList: 'expenses',
    },
  );
  const page = first.data;

  const [held, setHeld] = useState<Further | null>(null);
  const further = held && held.base === page ? held : null;
  const expenses = useMemo(
    () => withoutRepeats(page?.expenses ?? NONE, further?.rows ?? NONE),
    [page, further],
  );
  const loaded = expenses.length;
  const last = expenses.at(-1) ?? null;
  useEffect(() => {
    depth.current = loaded;
  }, [loaded]);
  const more = page !== null && !further?.done && loaded < page.count;

  const { busy: loadingMore, oneAtATime } = useOneAtATime();
  /** The first page beside which the last further load failed. */
  const [failedFor, setFailedFor] = useState<FirstPage | null>(null);

  /** Loads the next page, or all that remains; nothing while another load runs. */
  const loadMoreOpen = useCallback(
    async (all = false): Promise<void> => {
      if (!page || !more) return;
      await oneAtATime(async () => {
        setFailedFor(null);
        try {
          const rows = await fetchOpenExpensesAfter(houseId, last, all ? undefined : OPEN_PAGE);
          setHeld({
            base: page,
            rows: [...(further?.rows ?? NONE), ...rows],
            done: all || rows.length < OPEN_PAGE,
          });
        } catch {
          setFailedFor(page);
        }
      });
    },
    [houseId, page, more, last, further, oneAtATime],
  );

  return {
    first,
    expenses,
    more,
    loadMoreOpen,
    loadingMore,
    moreFailed: failedFor !== null && failedFor === page,
  };
}

/** A page repeats what an earlier one held when somebody logged an expense in between. */
function withoutRepeats(first: ExpenseRecord[], further: ExpenseRecord[]): ExpenseRecord[] {
  if (!further.length) return first;
  const ids = new Set<string>();
  return [...first, ...further].filter(({ id }) => !ids.has(id) && ids.add(id));
}
