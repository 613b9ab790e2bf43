/*
 * Holds the form for a new trip, keeps it as a draft, and takes it from editing to an opened trip.
 * start creates the trip, commits the draft and hands over to welcome, which sends the invitations
 * while the stamp animation runs and then navigates. The screen takes part in this: when stage
 * becomes "stamping" it must call stamped once the animation is over, or welcome keeps waiting.
 * With reduced motion that stage is skipped.
 */
import { router } from 'expo-router';
import { useRef, useState } from 'react';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { inviteEach, inviteUserToGroup } from '@/core/invitations/group-invitations';
import { showProblem } from '@/shell/alerts';
import { reduceMotion } from '@/ui/base/motion';
import { useGone } from '@/ui/base/use-gone';
import { untilAfter, useToday } from '@/ui/days';
import { DEFAULT_TRIP_COVER, type TripCoverKey, tripCoverKey } from '@/ui/icons/cover-art';
import { showToast } from '@/ui/toasts';
import { failedInvitesNotice } from '../date-words';
import { createTrip } from '../model/trip-data';
import { tripErrorMessage } from '../model/trip-rules';
import type { StampPerson } from './trip-stamp';

type TripForm = {
  name: string;
  destination: string;
  start: string;
  end: string | null;
  cover: TripCoverKey;
  /** In the order in which they were ticked. */
  invited: readonly StampPerson[];
  /** Added by username. */
  found: readonly StampPerson[];
};

const emptyForm = (today: string): TripForm => ({
  name: '',
  destination: '',
  start: today,
  end: null,
  cover: DEFAULT_TRIP_COVER,
  invited: [],
  found: [],
});

/**
 * Hands back the same array when the id is already there, so adding somebody twice neither
 * duplicates nor reorders.
 */
const withPerson = (people: readonly StampPerson[], person: StampPerson) =>
  people.some(({ id }) => id === person.id) ? people : [...people, person];

/** "creating": the trip is on its way. "stamping": it is there, and its stamp comes down. */
type Stage = 'editing' | 'creating' | 'stamping';

/** The trip in the making, and the step that makes it. */
export function useNewTrip(userId: string, { onNameless }: { onNameless: () => void }) {
  // One object for the life of the hook, so createTrip receives the same one on each attempt,
  // retries included.
  const [sheet] = useState({});
  const today = useToday();
  const draft = useSheetDraft<TripForm>(draftKey('new-trip'));
  const [form, setForm] = useState((): TripForm => {
    // The draft is laid over an empty form, so a field it lacks still gets its default.
    const kept = { ...emptyForm(today), ...draft.initial };
    return { ...kept, cover: tripCoverKey(kept.cover) };
  });
  // Merges into the latest form, so two changes in one tick do not undo each other.
  const change = (part: Partial<TripForm>) => setForm((now) => ({ ...now, ...part }));
  const name = form.name.trim();
  const destination = form.destination.trim();
  useKeepDraft(draft, form, !name && !destination);

  const [triedNameless, setTriedNameless] = useState(false);
  const [stage, setStage] = useState<Stage>('editing');
  // A ref blocks a second tap at once, before the new stage has rendered. It is released after a
  // failure and stays set after success.
  const busy = useRef(false);
  const onStamped = useRef<(() => void) | null>(null);
  const gone = useGone();

  async function start(): Promise<void> {
    if (!name) {
      setTriedNameless(true);
      onNameless();
      return;
    }
    if (busy.current) return;
    busy.current = true;
    setStage('creating');
    try {
      const facts = {
        name,
        currency: 'AUD',
        startDate: form.start,
        endDate: form.end,
        destination: destination || null,
        cover: form.cover,
      };
      const trip = await createTrip(userId, facts, sheet);
      // Comes after createTrip, so a failed creation leaves the draft uncommitted.
      draft.commit();
      await welcome(trip.id, form.invited);
    } catch (error) {
      showProblem({
        title: 'Couldn’t start the trip',
        plain: tripErrorMessage(error),
        ghost: 'trip',
        error,
        nothingChanged: true,
        retry: () => void start(),
      });
      // Has to be released here, or the retry would return at the busy check.
      busy.current = false;
      setStage('editing');
    }
  }

  /** Invites everybody while the stamp comes down, and opens the trip. */
  async function welcome(tripId: string, invited: readonly StampPerson[]): Promise<void> {
    // Opening the trip waits for the slower of the two, the invitations or the stamp.
    const [failures] = await Promise.all([
      inviteEach(
        invited.map(({ id }) => id),
        (id) => inviteUserToGroup(tripId, id),
      ),
      reduceMotion() ? null : stampDown(),
    ]);
    if (gone.current) return;
    // Replaces the form in the history, so going back does not return to it.
    router.replace(`/trip/${tripId}`);
    const names = failures.map(({ id }) => invited.find((person) => person.id === id)?.name || 'Someone');
    const notice = failedInvitesNotice(names, invited.length);
    if (notice) showToast(notice);
  }

  // The promise resolves when the screen calls stamped. The resolver is stored before the stage
  // changes, so it is in place when the animation starts.
  const stampDown = () =>
    new Promise<void>((resolve) => {
      onStamped.current = resolve;
      setStage('stamping');
    });

  return {
    today,
    form,
    name,
    destination,
    nameMissing: triedNameless && !name,
    stage,
    stamped: () => onStamped.current?.(),
    restored: draft.restored,
    clearDraft() {
      draft.clear();
      setForm(emptyForm(today));
    },
    change,
    pickStart: (start: string) => change({ start, end: untilAfter(start, form.end) }),
    // Touches invited alone, so somebody found by username stays in found after being unticked.
    togglePerson: (person: StampPerson) =>
      change({
        invited: form.invited.some(({ id }) => id === person.id)
          ? form.invited.filter(({ id }) => id !== person.id)
          : [...form.invited, person],
      }),
    addFound: (person: StampPerson) =>
      change({ found: withPerson(form.found, person), invited: withPerson(form.invited, person) }),
    start,
  };
}
