import { useState } from 'react';
import { useSession } from '@/core/session/session-provider';
import { hapticSuccess } from '@/platform/haptics';
import { showProblem } from '@/shell/alerts';
import { attempt } from './attempt';
import type { NotificationChoices } from './choices';
import { useFlow } from './flow-mode';
import { setPushPermission, usePushPermission } from './push-permission';

/** "as-is": there is nothing to ask the phone. */
type FinishChoice = 'on' | 'later' | 'as-is';

type Finish = {
  houseId: string | null;
  prefs: NotificationChoices;
  /** Once the choices are stored; `asked` ends when the phone has kept whether it may be asked again. */
  onSaved: (asked: Promise<unknown>) => void | Promise<void>;
};

/** The end of a first run: asks the phone about notifications if the user wants them, and stores the choices. */
export function useFinish({ houseId, prefs, onSaved }: Finish) {
  const { session } = useSession();
  const userId = session?.user.id;
  const { effects } = useFlow();
  const permission = usePushPermission();
  const [busy, setBusy] = useState<FinishChoice | null>(null);

  async function finish(choice: FinishChoice): Promise<void> {
    if (busy || !userId) return;
    setBusy(choice);
    if (choice === 'on') {
      const answer = await attempt(effects.askNotifications);
      if (answer.ok && answer.value) setPushPermission(answer.value);
    }
    const saved = await attempt(() => effects.saveFinish({ userId, houseId, prefs }));
    if (!saved.ok) {
      setBusy(null);
      showProblem({
        title: 'Couldn’t finish setting up',
        ghost: 'tiles',
        error: saved.error,
        // The phone has had its question.
        retry: () => void finish(choice === 'on' ? 'as-is' : choice),
      });
      return;
    }
    const asked = attempt(choice === 'later' ? effects.deferPushAsk : effects.releasePushAsk);
    void attempt(() => effects.registerForPush(userId));
    hapticSuccess();
    await onSaved(asked);
  }

  const asks = permission === 'unknown' || permission === 'can-ask';
  return { permission, asks, busy, free: () => setBusy(null), finish };
}
