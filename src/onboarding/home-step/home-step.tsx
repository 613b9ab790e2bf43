/*
 * Decides which of four screens this step shows: the finish, the welcome after joining, the join
 * screen or the cards. The early returns set that order. `finished` and `joined` are never cleared
 * here, so from either one the way leads on through `openApp`. The new-house form is held at this
 * level, above all four.
 */
import { useState } from 'react';
import { useHouseless } from '@/core/flags/houseless';
import { joinIntentNow } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { attempt, useFlow } from '@/first-run/flow';
import { hapticSuccess } from '@/platform/haptics';
import { useLayer } from '@/platform/layers';
import { showProblem } from '@/shell/alerts';
import { useSignOut } from '@/shell/gate/use-sign-out';
import { goBackOr, openAlone } from '@/shell/navigation/leave';
import { FirstRunFinish } from '../finish/first-run-finish';
import { type JoinedGroup, JoinStep } from '../join-step/join-step';
import { JoinedWelcome } from '../joining/joined-welcome';
import { type Choice, Choices } from './choices';
import { useNewHouse } from './use-new-house';

type HomeStepProps = {
  /** Opened to join a house. */
  joins: boolean;
  /** Into setting up a house, from its profile step on. */
  onStartHouse: () => void;
  onBackToProfile: () => void;
};

/** Where home is: a house to start or to join, or none. */
export function HomeStep({ joins, onStartHouse, onBackToProfile }: HomeStepProps) {
  const { session, house, refreshHouse } = useSession();
  const { effects } = useFlow();
  const houseless = useHouseless();
  const signOut = useSignOut();
  // Fixed at mount, because the session's house and the flag can change during this step, and the
  // user would otherwise switch paths halfway.
  const [firstRun] = useState(() => house === null && houseless !== true);
  const [joinOnly] = useState(() => joins && !firstRun);
  const [open, setOpen] = useState<Choice | null>(() =>
    joins || (firstRun && joinIntentNow()) ? 'join' : null,
  );
  // Stands before the early returns, as hooks must, and so keeps the form alive while the join
  // screen shows.
  const newHouse = useNewHouse(open === 'create');
  const [saving, setSaving] = useState(false);
  // The outer null means not finished; an object whose `id` is null means finished without a
  // house.
  const [finished, setFinished] = useState<{ id: string | null; name: string | null } | null>(null);
  const [joined, setJoined] = useState<JoinedGroup | null>(null);

  const backToApp = () => goBackOr('/');
  const leaveJoining = () => (firstRun ? onBackToProfile() : setOpen(null));
  // Active only while the join screen is what shows. With `joinOnly` it is off, as back then
  // leaves through `backToApp`.
  useLayer(open === 'join' && !joinOnly && !finished && !joined, leaveJoining);

  async function openApp(): Promise<void> {
    // A failed refresh is swallowed, so the app opens all the same.
    await refreshHouse().catch(() => {});
    openAlone('/');
  }

  async function chooseNone(): Promise<void> {
    const userId = session?.user.id;
    if (saving || !userId) return;
    setSaving(true);
    const saved = await attempt(() => effects.chooseNoHouse(userId));
    setSaving(false);
    if (saved.ok) {
      hapticSuccess();
      setFinished({ id: null, name: null });
      return;
    }
    showProblem({
      title: 'Couldn’t save that',
      ghost: 'tiles',
      error: saved.error,
      // Runs this same closure, in which `saving` was still false, so the guard at the top lets it
      // through.
      retry: () => void chooseNone(),
    });
  }

  if (finished) {
    return <FirstRunFinish houseId={finished.id} houseName={finished.name} onDone={openApp} />;
  }
  if (joined) {
    const { id, name, isTrip } = joined;
    return <JoinedWelcome groupId={id} name={name} isTrip={isTrip} onDone={() => void openApp()} />;
  }
  if (open === 'join') {
    return (
      <JoinStep
        onBack={joinOnly ? backToApp : leaveJoining}
        onJoined={(group) => {
          hapticSuccess();
          if (firstRun) setFinished(group);
          else setJoined(group);
        }}
      />
    );
  }
  return (
    <Choices
      firstRun={firstRun}
      newHouse={newHouse}
      open={open}
      onOpen={setOpen}
      onStartHouse={onStartHouse}
      onBackToApp={backToApp}
      onNone={() => void chooseNone()}
      savingNone={saving}
      onSignOut={() => void signOut()}
    />
  );
}
