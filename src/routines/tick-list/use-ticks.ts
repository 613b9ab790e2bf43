import { useEffect, useState } from 'react';
import { createOrder } from '@/core/backend/in-order';
import { reduceMotion } from '@/ui/base/motion';
import { type IdSet, NO_IDS, withIds, withoutIds } from '../id-set';
import { SETTLE_MS } from './look';
import {
  createLatestWrites,
  createTimerMap,
  type TickOverlay,
  withOverlay,
  withoutOverlay,
} from './tick-state';

type Ticks = {
  /** How items show whose tick is on its way: for `withTicks`. */
  overlay: TickOverlay;
  /** Items ticked a moment ago, which keep their place until they have been seen to be ticked. */
  settling: IdSet;
  /** Shows at once, then saves. When saving fails, what was there before shows again and this throws. */
  tick: (id: string, done: boolean) => Promise<void>;
};

/** The ticks of a list whose data `renewed` loads anew. */
export function useTicks(
  save: (id: string, done: boolean) => Promise<void>,
  renewed: () => Promise<void>,
): Ticks {
  const [overlay, setOverlay] = useState<TickOverlay>(new Map());
  const [settling, setSettling] = useState(NO_IDS);
  const [writes] = useState(createLatestWrites);
  const [orders] = useState(() => new Map<string, ReturnType<typeof createOrder>>());
  const [settleTimers] = useState(() => createTimerMap());
  useEffect(() => settleTimers.clearAll, [settleTimers]);

  const settle = (id: string, done: boolean) => {
    const leave = () => setSettling((ids) => withoutIds(ids, [id]));
    if (done && !reduceMotion()) {
      setSettling((ids) => withIds(ids, [id]));
      settleTimers.start(id, leave, SETTLE_MS);
    } else {
      settleTimers.clear(id);
      leave();
    }
  };

  async function tick(id: string, done: boolean): Promise<void> {
    const token = writes.begin(id);
    setOverlay((shown) => withOverlay(shown, id, done));
    settle(id, done);
    const inOrder = orders.get(id) ?? createOrder();
    orders.set(id, inOrder);
    try {
      await inOrder(() => save(id, done));
      await renewed();
    } catch (error) {
      // It may be ticked all the same, or somebody else has deleted it.
      void renewed();
      throw error;
    } finally {
      // The answer to an older tick must not take back what a newer one shows.
      if (writes.isLatest(id, token)) setOverlay((shown) => withoutOverlay(shown, id));
      writes.finish(id, token);
    }
  }
  return { overlay, settling, tick };
}
