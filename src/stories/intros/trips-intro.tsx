/*
 * Shows the trips introduction as a single page of points and records once that it was seen. Both
 * buttons and the close action call mark before they navigate, and unmounting calls it too, which
 * covers leaving by a system gesture. The marked ref is what lets these paths overlap without
 * recording twice.
 */
import { type Href, useLocalSearchParams, useRouter } from 'expo-router';
import { useCallback, useEffect, useRef } from 'react';
import { markTripsIntroSeen } from '@/core/flags/trips-intro';
import { useSession } from '@/core/session/session-provider';
import { goBackOr } from '@/shell/navigation/leave';
import { Button } from '@/ui';
import { IntroPage, type IntroPoint } from './intro-page';

const POINTS: readonly IntroPoint[] = [
  {
    icon: 'add-expense',
    title: 'Everyone adds. Everyone sees it.',
    body: "Whoever pays logs it, and it's on every phone on the trip straight away.",
  },
  {
    icon: 'split-equally',
    title: 'Only who went pays.',
    body: 'Untick anyone who sat it out. The rest split it evenly.',
  },
  {
    icon: 'settle-up',
    title: 'End the trip. Settle once.',
    body: "When you're home, end the trip. Hovi works out the fewest payments.",
  },
];

/** Comes before somebody's first trip, and can be looked at again from the settings. */
export function TripsIntro() {
  const { replay } = useLocalSearchParams<{ replay?: string }>();
  const { patchProfile } = useSession();
  const router = useRouter();
  // A replay starts out as already marked, so mark does nothing for the whole visit.
  const marked = useRef(replay === '1');

  const mark = useCallback(() => {
    if (marked.current) return;
    // Set before the calls below, so the unmount that follows a button press finds it done.
    marked.current = true;
    patchProfile({ trips_intro_seen: true });
    void markTripsIntroSeen();
  }, [patchProfile]);
  // The unmount cleanup is created once and would otherwise hold the first render's mark, with an
  // old patchProfile inside. Refreshing this ref after each render gives it the current one.
  const latest = useRef(mark);
  useEffect(() => {
    latest.current = mark;
  });
  useEffect(() => () => latest.current(), []);

  const close = useCallback(() => {
    mark();
    goBackOr('/travel');
  }, [mark]);
  const goOn = (path: Href) => {
    mark();
    router.replace(path);
  };

  return (
    <IntroPage
      eyebrow="Trips"
      title="Trips with friends, split as you go."
      body="Everyone adds what they pay. Hovi settles it once you're home."
      points={POINTS}
      onClose={close}
    >
      <Button title="Start a trip" icon="airplane-outline" onPress={() => goOn('/new-trip')} />
      <Button title="Join with a code" variant="ghost" onPress={() => goOn('/join-trip')} />
    </IntroPage>
  );
}
