import { useLocalSearchParams, useRouter } from 'expo-router';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useSession } from '@/core/session/session-provider';
import { goBackOr } from '@/shell/navigation/leave';
import { markSplitsIntroSeen, noteSplitsIntroAsked } from '@/splits';
import { SplitsIntro } from './splits/splits-intro';
import { useSeen } from './use-seen';

/** Comes before somebody's first bill with friends, and can be looked at again from the settings. */
export function SplitIntro() {
  const { replay, friend } = useLocalSearchParams<{ replay?: string; friend?: string }>();
  const { session, patchProfile } = useSession();
  const router = useRouter();
  const userId = session?.user.id;

  const markSeen = useSeen(() => {
    // A replay too, or the new split that it leads to would ask again.
    if (userId) noteSplitsIntroAsked(userId);
    if (replay === '1') return;
    patchProfile({ splits_intro_seen: true });
    markSplitsIntroSeen().catch(() => {});
  });
  const close = (destination?: 'new-split') => {
    markSeen();
    if (destination)
      router.replace(friend ? `/new-split?friend=${encodeURIComponent(friend)}` : '/new-split');
    else goBackOr('/friends');
  };

  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <SplitsIntro onClose={close} />
    </GestureHandlerRootView>
  );
}
