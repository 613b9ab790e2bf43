import { useState } from 'react';
import { createOrder } from '@/core/backend/in-order';
import { useFocusData } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import { isKindEnabled, NOTIFICATION_KINDS } from '@/core/push/notification-kinds';
import { setFriendsPush, setNewsPush, setSocialPush } from '@/core/push/notify';
import { useSession } from '@/core/session/session-provider';
import { showToast } from '@/ui/toasts';
import { fetchSwitches, saveNotificationKind } from './notification-data';

export const ACCOUNT_SWITCHES = {
  news: { title: 'News and offers', save: setNewsPush },
  friends: { title: 'Shared ledgers', save: setFriendsPush },
  social: { title: 'Friend requests', save: setSocialPush },
} as const;
export type AccountSwitch = keyof typeof ACCOUNT_SWITCHES;

type Change = { key: string; on: boolean; title: string; failure: string; save: () => Promise<void> };

/** The user's switches for notifications. Each shows its new value at once, and the stored one again when saving fails. */
export function useNotificationSwitches() {
  const { session, profile, members, refreshHouse } = useSession();
  const userId = session?.user.id;
  const inHouse = memberOf(members, userId);
  const { data: onTrips, refresh } = useFocusData(
    async () => (userId && !inHouse ? fetchSwitches(userId) : null),
    [userId, !inHouse],
  );
  const membership = inHouse ?? onTrips;
  const [chosen, setChosen] = useState<Record<string, boolean>>({});
  const [problem, setProblem] = useState<BannerProblem | null>(null);
  /** The kinds are stored together, so one is saved after another. */
  const [inOrder] = useState(createOrder);

  async function change(step: Change): Promise<void> {
    const { key, on, title, failure, save } = step;
    setProblem(null);
    setChosen((all) => ({ ...all, [key]: on }));
    try {
      await save();
      await Promise.all([refreshHouse(), refresh()]);
      showToast(`${title} ${on ? 'on' : 'off'}`);
    } catch (error) {
      setProblem(bannerProblem(error, failure, () => void change(step)));
    }
    setChosen(({ [key]: _, ...others }) => others);
  }

  const stored = {
    news: profile?.news_push === true,
    friends: profile?.friends_push !== false,
    social: profile?.social_push !== false,
  };

  return {
    problem,
    inGroup: Boolean(membership),

    account: (key: AccountSwitch) => ({
      value: chosen[key] ?? stored[key],
      disabled: !userId || key in chosen,
      onValueChange(on: boolean): void {
        if (!userId) return;
        const { title, save } = ACCOUNT_SWITCHES[key];
        void change({ key, on, title, failure: `Couldn’t save ${title}.`, save: () => save(userId, on) });
      },
    }),

    kind: (kind: string) => ({
      value: chosen[kind] ?? isKindEnabled(membership?.notification_prefs, kind),
      disabled: kind in chosen,
      onValueChange(on: boolean): void {
        if (!membership) return;
        const title = NOTIFICATION_KINDS.find(({ key }) => key === kind)?.title ?? 'Notifications';
        void change({
          key: kind,
          on,
          title,
          failure: 'Couldn’t save that notification setting.',
          save: () => inOrder(() => saveNotificationKind(membership.id, kind, on)),
        });
      },
    }),
  };
}
