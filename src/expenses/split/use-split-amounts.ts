import { useRef, useState } from 'react';
import {
  type AmountsBill,
  type AmountsState,
  type AmountsView,
  amountsState,
  amountsView,
  rebalanceAmounts,
  type TypedAmount,
} from '@/money/per-person-amounts';
import type { DealCents } from '@/money/rounding';

type Input = AmountsBill & {
  state: AmountsState;
  setState: (state: AmountsState) => void;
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
export function useSplitAmounts(input: Input): SplitAmounts {
  const { state, setState, table, totalCents, ties } = input;
  const [typing, setTyping] = useState<TypedAmount | null>(null);
  const view = amountsView(state, input, typing, ties);

  /** Who was dragged last, and the amounts before: shared anew from step to step, the others' roundings would add up. */
  const dragged = useRef<{ key: string; index: number; before: readonly number[] }>(null);

  const store = (cents: readonly number[], locked: readonly boolean[]) => {
    dragged.current = null;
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
      dragged.current = null;
      setTyping({ key, text });
    },
    commitTyping,
    drag(index, cents) {
      const { key, locked } = view;
      const last = dragged.current;
      const before = last?.key === key && last.index === index ? last.before : view.cents;
      store(rebalanceAmounts(table, before, index, cents, locked, totalCents, ties), locked);
      dragged.current = { key, index, before };
    },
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
