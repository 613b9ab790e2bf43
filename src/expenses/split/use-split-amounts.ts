import { useState } from 'react';
import {
  type AmountsState,
  type AmountsView,
  amountsState,
  amountsView,
  rebalanceAmounts,
  type TypedAmount,
} from '@/money/per-person-amounts';
import type { DealCents } from '@/money/rounding';

type Input = {
  state: AmountsState;
  setState: (state: AmountsState) => void;
  /** The people, in the order in which they are shown. */
  table: readonly string[];
  totalCents: number;
  ties: DealCents;
};

export type SplitAmounts = AmountsView & {
  typing: TypedAmount | null;
  type: (key: string, text: string) => void;
  startTyping: (key: string, text: string) => void;
  /** Keeps and locks what has been typed. */
  commitTyping: () => void;
  drag: (index: number, cents: number) => void;
  toggleLock: (index: number) => void;
  /** Back to equal amounts. */
  reset: () => void;
};

/** The editor's side of a split by exact amounts; the caller keeps the amounts themselves. */
export function useSplitAmounts({ state, setState, table, totalCents, ties }: Input): SplitAmounts {
  const [typing, setTyping] = useState<TypedAmount | null>(null);
  const view = amountsView(state, table, totalCents, typing, ties);

  const store = (cents: readonly number[], locked: readonly boolean[]) => {
    setTyping(null);
    setState(amountsState(view.key, table, cents, locked));
  };
  const commitTyping = () => {
    if (view.typingIndex >= 0) store(view.cents, view.locked);
    else if (typing) setTyping(null);
  };

  return {
    ...view,
    typing,
    type: (key, text) => setTyping({ key, text }),
    startTyping(key, text) {
      commitTyping();
      setTyping({ key, text });
    },
    commitTyping,
    drag: (index, cents) =>
      store(rebalanceAmounts(table, view.cents, index, cents, view.locked, totalCents, ties), view.locked),
    toggleLock: (index) =>
      store(
        view.cents,
        view.locked.map((lock, place) => (place === index ? !lock : lock)),
      ),
    reset: () =>
      store(
        view.equalStart,
        table.map(() => false),
      ),
  };
}
