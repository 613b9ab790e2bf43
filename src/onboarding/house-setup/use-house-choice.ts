import { useEffect, useRef, useState } from 'react';
import type { PickedAddress } from '@/core/address';
import { holdHouseSetup } from '@/core/invitations/first-run';
import { isRefusal } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { attempt, useFlow } from '@/first-run/flow';
import { hapticSlideCommit, hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { buildHouse, nothingMade, type Seat } from './build-house';

export type House = { id: string; name: string };
type BuiltHouse = House & { code: string | null; seats: Seat[] };
type HouseChoice = {
  userId: string;
  plan: { address: PickedAddress | null; name: string; headcount: number };
  onBuilt: () => void;
  onNone: () => void;
};

/** The two ways on from an address: to build a house there, or to go without one. */
export function useHouseChoice({ userId, plan, onBuilt, onNone }: HouseChoice) {
  const { refreshHouse } = useSession();
  const { mode, effects } = useFlow();
  const live = mode === 'live';
  const [busy, setBusy] = useState<'none' | 'build' | null>(null);
  const [built, setBuilt] = useState<BuiltHouse | null>(null);
  /** What a failed try left behind: the next one goes on from there. */
  const made = useRef(nothingMade());
  const latest = useRef(plan);
  useEffect(() => {
    latest.current = plan;
  });

  async function build(): Promise<void> {
    const { address, name } = plan;
    if (busy || !address) return;
    setBusy('build');
    // The gate would lead somebody with a house away from here, also from one that is half built.
    if (live) holdHouseSetup(true);
    const seenBy = live ? userId : null;
    let failure: Awaited<ReturnType<typeof buildHouse>>;
    let headcount: number;
    do {
      headcount = latest.current.headcount;
      failure = await buildHouse(made.current, effects, { name, address, headcount, seenBy });
      if (live && !failure) await refreshHouse().catch(() => {});
      // The count may be changed meanwhile.
    } while (!failure && headcount !== latest.current.headcount);
    if (failure) {
      setBusy(null);
      // Somebody who has joined a house elsewhere is led to it.
      if (live && !made.current.house && isRefusal(failure.error)) holdHouseSetup(false);
      showProblem({ ...failure, ghost: 'tiles', retry: () => void build() });
      return;
    }
    const { house, seats } = made.current;
    setBuilt({ id: house!.id, name: house!.name, code: house!.invite_code ?? null, seats: [...seats] });
    setBusy(null);
    hapticSlideCommit();
    onBuilt();
  }

  async function justMe(): Promise<void> {
    if (busy || !userId) return;
    setBusy('none');
    const saved = await attempt(() => effects.chooseNoHouse(userId));
    setBusy(null);
    if (!saved.ok) {
      showProblem({
        title: 'Couldn’t save that',
        ghost: 'tiles',
        error: saved.error,
        retry: () => void justMe(),
      });
      return;
    }
    hapticSuccess();
    onNone();
  }

  return { built, busy, build: () => void build(), justMe: () => void justMe() };
}
