/*
 * Shows the screen that makes a split or edits a saved one. The route's parameters choose between
 * a fresh start, which may come from a draft, and a stored split that has to load first. Both end
 * in the same two steps, people and then bill, which share one form state, so going back and forth
 * loses nothing. Closing asks first if there are changes to discard.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import Animated, { SlideInRight } from 'react-native-reanimated';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { draftKey } from '@/core/drafts/draft-store';
import { useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { useSession } from '@/core/session/session-provider';
import { useConfirm } from '@/shell/confirm';
import { useLeave } from '@/shell/navigation/leave';
import {
  colors,
  EmptyState,
  PAGE_PAD,
  SHEET_HEADER_TOP,
  SheetHeader,
  SheetScroll,
  SheetTop,
  space,
} from '@/ui';
import { Held } from '@/ui/base/held';
import { duration, reduceMotion } from '@/ui/base/motion';
import { useReveal } from '@/ui/sheets/use-reveal';
import { SkeletonCard, SkeletonRows } from '@/ui/skeletons';
import { DraftRestored, RetryBanner } from '@/ui/states';
import type { HeldRounding } from '../engine/rounding';
import { fetchSplit, type StoredSplit } from '../split-data';
import { newSplit, type SplitDraft, savedSplit } from './split-draft';
import { SplitFormStep } from './split-form-step';
import { useIntroGate } from './use-intro-gate';
import { useNewSplit } from './use-new-split';
import { type PeopleSearch, WhoStep } from './who-step';

/** Splits a bill that the user paid with friends, or changes a split. */
export function NewSplit() {
  const { edit, friend } = useLocalSearchParams<{ edit?: string; friend?: string }>();
  const isHeld = useIntroGate({ editing: edit !== undefined, friendId: friend });
  const { session } = useSession();
  const { body, scroll, reveal } = useReveal();
  const page = {
    onReveal: reveal,
    // The steps share one scroll view, so without this a new step would open at the offset of the
    // last one.
    onStep: () => scroll.ref.current?.scrollTo({ y: 0, animated: false }),
  };
  // Nothing is drawn while the intro gate holds the screen or there is no session. After that, a
  // missing edit parameter means a new split.
  return (
    <SheetScroll
      {...scroll}
      bodyRef={body}
      keyboardDismissMode="on-drag"
      showsVerticalScrollIndicator={false}
      style={{ flex: 1, backgroundColor: colors.bg }}
    >
      {!isHeld &&
        session &&
        (edit === undefined ? (
          <FreshSplit userId={session.user.id} friendId={recordId(friend)} {...page} />
        ) : (
          <SavedSplit userId={session.user.id} id={recordId(edit)} {...page} />
        ))}
    </SheetScroll>
  );
}

type Page = {
  onReveal: ReturnType<typeof useReveal>['reveal'];
  /** Another step begins at its top. */
  onStep: () => void;
};

function FreshSplit({ userId, friendId, ...page }: Page & { userId: string; friendId: string | null }) {
  // The draft's key includes the friend, so a split begun from one friend doesn't reopen under
  // another.
  const draft = useSheetDraft<SplitDraft>(draftKey('new-split', friendId));
  // The initializer runs once, which keeps the random seed and key of the new split the same
  // across renders. Fields of a restored draft win over the fresh ones, and a null draft changes
  // nothing.
  const [start] = useState(() => ({ ...newSplit(friendId), ...draft.initial }));
  return <Steps userId={userId} friendId={friendId} start={start} draft={draft} {...page} />;
}

/** The form begins with the split as it was when the screen opened, whatever is loaded later. */
function SavedSplit({ userId, id, ...page }: Page & { userId: string; id: string | null }) {
  const leave = useLeave('/friends');
  // An edit parameter that gives no id loads null and ends at the empty state instead of a
  // request.
  const load = useFocusData(async () => (id ? fetchSplit(id) : null), [id]);
  const [saved, setSaved] = useState<(ReturnType<typeof savedSplit> & Pick<StoredSplit, 'split'>) | null>(
    null,
  );
  // A split that somebody else owns is treated like one that isn't there.
  const found = load.data?.split.owner_id === userId ? load.data : null;
  // State is set during rendering, guarded by saved being empty, so it happens once. A later
  // refresh on focus gives new data but can't replace what the user is editing.
  if (!saved && found) setSaved({ ...savedSplit(found), split: found.split });
  // This hook has to stay above the return for a saved split, because hooks must run in the same
  // order on each render. The null key means that an edit names no draft.
  const draft = useSheetDraft<SplitDraft>(null);
  if (saved) {
    const { start, held, split } = saved;
    return (
      <Steps
        userId={userId}
        friendId={null}
        start={start}
        draft={draft}
        held={held}
        editing={split}
        {...page}
      />
    );
  }
  // An error is checked before loading, and the empty state comes last, when loading has ended
  // without a split of this user.
  return (
    <View style={{ paddingHorizontal: PAGE_PAD, paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader title="Edit split" onClose={leave} />
      {load.error ? (
        <RetryBanner message="Couldn't load this split." onRetry={load.refresh} />
      ) : load.loading ? (
        <>
          <SkeletonCard lines={2} />
          <SkeletonRows count={3} amount />
        </>
      ) : (
        <EmptyState ghost="page" badge="?" title="Not here any more" />
      )}
    </View>
  );
}

type StepsProps = Page & {
  userId: string;
  friendId: string | null;
  start: SplitDraft;
  draft: ReturnType<typeof useSheetDraft<SplitDraft>>;
  held?: HeldRounding | null;
  editing?: StoredSplit['split'] | null;
};

/** Who is in the split, and then the bill. */
function Steps({ userId, friendId, start, draft, held = null, editing = null, ...page }: StepsProps) {
  const leave = useLeave('/friends');
  // An edit opens at the bill. A new split does so when a restored draft already has more than one
  // person; coming from a friend without a draft still begins with the people, though two are
  // picked.
  const opensForm = editing !== null || (draft.initial !== null && start.people.length > 1);
  const [step, setStep] = useState<'who' | 'form'>(opensForm ? 'form' : 'who');
  // Stays false until the user changes the step, so the form slides in after a step but not when
  // the screen opens on it.
  const [stepped, setStepped] = useState(false);
  const [search, setSearch] = useState<PeopleSearch>({ query: '', notice: null });
  // Uses form, which is declared further down. That works because goTo runs from events, after the
  // render has finished, and must not be called while rendering.
  const goTo = (next: typeof step) => {
    // Takes over a half-typed amount before its field is unmounted with the step.
    form.amounts.commitTyping();
    Keyboard.dismiss();
    setStepped(true);
    setStep(next);
    page.onStep();
  };
  const split = useNewSplit({
    userId,
    friendId,
    start,
    draft,
    held,
    editing,
    leave,
    showPeople: () => goTo('who'),
  });
  const { form, people } = split;
  const [baseline, setBaseline] = useState<string | null>(null);
  // Photos and faces load after the form stands: the first whole drawing counts.
  if (editing && baseline === null && people.loaded) setBaseline(form.fingerprint);
  // Until the baseline is set an edit counts as unchanged, so closing early doesn't ask. A new
  // split has no baseline and goes by whether it was begun.
  const changed = editing ? baseline !== null && baseline !== form.fingerprint : form.begun;

  const confirm = useConfirm();
  async function close(): Promise<void> {
    // What is being saved is not discarded any more.
    const asks = changed && !split.saving && (step === 'form' || editing !== null);
    // Declining keeps the screen open with everything in place. A new split that is still at the
    // people step closes without the question.
    if (asks && !(await confirm(editing ? 'changes.discard' : 'split.discard'))) return;
    // Reached after the user has agreed to discard; closing without a question skips it.
    if (asks) draft.commit();
    leave();
  }

  // Friends who have been removed can't be picked, but the others share the bill with them.
  const inBill = form.table.length ? [...form.table, ...form.removed.map(({ key }) => key)] : [];
  const title = step === 'who' ? 'Split a bill with' : editing ? 'Edit split' : 'Split a bill';
  // A failed load of friends shows the retry banner only while the split isn't ready; once it is,
  // the steps stay. The amount field takes the focus on a new split with no total, not on an edit.
  return (
    <>
      <SheetTop
        title={title}
        onClose={() => void close()}
        flow={{ onBack: step === 'form' ? () => goTo('who') : undefined }}
      >
        {draft.restored && (
          <View style={{ paddingBottom: space[4] }}>
            <DraftRestored onClear={split.clear} />
          </View>
        )}
      </SheetTop>
      {!split.ready && people.failed ? (
        <View style={{ padding: PAGE_PAD }}>
          <RetryBanner message="Couldn't load your friends." onRetry={people.reload} />
        </View>
      ) : !split.ready ? (
        <View style={{ padding: PAGE_PAD, paddingTop: space[2] }}>
          {step === 'form' && <SkeletonCard lines={2} />}
          <SkeletonRows count={3} amount={step === 'form'} />
        </View>
      ) : step === 'who' ? (
        <WhoStep
          people={people}
          table={inBill}
          search={search}
          onSearch={setSearch}
          onToggle={split.togglePerson}
          onAdd={split.addPerson}
          onNext={() => goTo('form')}
        />
      ) : (
        <Animated.View
          entering={stepped && !reduceMotion() ? SlideInRight.duration(duration.base) : undefined}
        >
          <Held held={split.saving} inScroll>
            <SplitFormStep
              split={split}
              autoFocus={!editing && form.totalCents === 0}
              onPeople={() => goTo('who')}
              onReveal={page.onReveal}
            />
          </Held>
        </Animated.View>
      )}
    </>
  );
}
