/*
 * Shows the introduction to splitting a bill and records that it was seen. Both ways on, to the
 * new split or back, mark it first and then navigate; an unmount by any other route marks it
 * through an effect's cleanup. A ref keeps these paths from recording it twice.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { useSession } from '@/core/session/session-provider';
import { goBackOr } from '@/shell/navigation/leave';
import { markSplitsIntroSeen, noteSplitsIntroAsked } from '@/splits';
import { Button } from '@/ui';
import { IntroPage, type IntroPoint } from './intro-page';

const POINTS: readonly IntroPoint[] = [
  {
    icon: 'scan-receipt',
    title: 'Snap the receipt. Hovi fills it in.',
    body: 'A receipt or payment screenshot gives the amount, the place and the date.',
  },
  {
    icon: 'split-by-shares',
    title: 'Split it how it happened.',
    body: 'Equally by default. Or by shares, by amounts, or item by item off the receipt.',
  },
  {
    icon: 'settle-up',
    title: 'It lands on everyone’s ledger.',
    body: 'Each friend sees their part in the ledger you share. Settle up once, not bill by bill.',
  },
];

/** Comes before somebody's first bill with friends, and can be looked at again from the settings. */
export function SplitsIntro() {
  const { replay, friend } = useLocalSearchParams<{ replay?: string; friend?: string }>();
  const router = useRouter();
  const mark = useMarkSeen(replay === '1');
  const close = useCallback(() => {
    mark();
    goBackOr('/friends');
  }, [mark]);
  // Replaces this screen instead of pushing, so going back from the new split doesn't return to
  // the introduction. The friend is encoded because a character such as & would otherwise cut the
  // query short.
  const splitBill = () => {
    mark();
    router.replace(friend ? `/new-split?friend=${encodeURIComponent(friend)}` : '/new-split');
  };

  return (
    <IntroPage
      eyebrow="Split a bill"
      title="You paid. Hovi keeps the tab."
      body="Log a bill with friends and everyone sees what they owe you."
      points={POINTS}
      onClose={close}
    >
      <Button title="Split a bill" onPress={splitBill} />
      <Button title="Not now" variant="ghost" onPress={close} />
    </IntroPage>
  );
}

/** Seen is seen, however the screen is left; a replay only keeps the new split from asking again. */
function useMarkSeen(replay: boolean): () => void {
  const { session, patchProfile } = useSession();
  const userId = session?.user.id;
  const marked = useRef(false);
  const mark = useCallback(() => {
    // Without a user nothing is recorded and the ref stays false, so a later call can still do it
    // once the session is there.
    if (marked.current || !userId) return;
    marked.current = true;
    noteSplitsIntroAsked(userId);
    // With replay=1 the work ends here and the profile stays untouched; a first showing goes on to
    // patch the local profile and call markSplitsIntroSeen.
    if (replay) return;
    patchProfile({ splits_intro_seen: true });
    void markSplitsIntroSeen();
  }, [replay, userId, patchProfile]);

  // The unmount cleanup below is created once and would keep the first `mark`, perhaps from before
  // the user was known. Reading it through this ref gives it the newest one.
  const latest = useRef(mark);
  useEffect(() => {
    latest.current = mark;
  });
  // The empty dependency list ties the cleanup to leaving the screen. With `mark` as a dependency,
  // a change of user or profile function would record the introduction as seen while it was still
  // open.
  useEffect(() => () => latest.current(), []);
  return mark;
}
