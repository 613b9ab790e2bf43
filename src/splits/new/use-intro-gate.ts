import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { useSession } from '@/core/session/session-provider';
import {
  forgetSplitsIntroAsked,
  noteSplitsIntroAsked,
  shouldShowSplitsIntro,
  splitsIntroAsked,
  splitsIntroFromProfile,
} from '../splits-intro';

type Options = { editing: boolean; friendId: string | undefined };

/**
 * Leads whoever has not seen how bills are split to the introduction, once. Answers whether the screen stays blank
 * since it will be replaced.
 */
export function useIntroGate({ editing, friendId }: Options): boolean {
  const { session, profile } = useSession();
  const userId = session?.user.id;
  const [isHeld] = useState(
    () =>
      !editing &&
      userId !== undefined &&
      !splitsIntroAsked(userId) &&
      splitsIntroFromProfile(profile, userId) === true,
  );

  useEffect(() => {
    if (editing || !userId || splitsIntroAsked(userId)) return;
    noteSplitsIntroAsked(userId);
    const open = () =>
      router.replace({ pathname: '/split-intro', params: friendId ? { friend: friendId } : {} });
    const known = splitsIntroFromProfile(profile, userId);
    if (known) open();
    if (known !== null) return;

    let current = true;
    void shouldShowSplitsIntro().then((due) => {
      if (!due) return;
      if (current) open();
      else forgetSplitsIntroAsked(userId);
    });
    return () => {
      current = false;
    };
  }, [editing, userId, friendId, profile]);

  return isHeld;
}
