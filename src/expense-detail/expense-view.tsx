/*
 * Shows one expense as a sheet, from the link's parameters down to its comments. The outer
 * component loads the data and owns the scroller; once both expense and group are there it renders
 * the page proper, and until then a skeleton, an offline notice or a not-found state. The page
 * shares one steps object between the pending requests and the action bar, so both act on the same
 * expense. Scrolling to a comment goes the other way: the comments report a position, and the page
 * turns it into an offset for the outer scroller.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import type { LoadPhase } from '@/core/data/load-phase';
import { Comments, houseTone, tripTone } from '@/messages';
import { NotFoundState } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { colors, OfflineNotice, PAGE_PAD, PhotoLightbox, SheetScroll, SheetTop, space } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { SkeletonCard, SkeletonRows, SkeletonText } from '@/ui/skeletons';
import { notifySuccess } from '@/ui/toasts';
import { ActionBar } from './action-bar';
import { billingPeriod } from './days-home';
import { DaysSection } from './days-section';
import { ExpenseHistory } from './history/expense-history';
import { MainCard } from './main-card';
import { Panel } from './panel';
import { PendingRequests, RequestOutcome } from './requests';
import { type LoadedExpense, useExpenseDetail } from './use-expense-detail';
import { useExpenseSteps } from './use-expense-steps';

/** What stays above a comment that is scrolled to. */
const COMMENT_ROOM = space[3];

type Params = {
  id?: string;
  /** A change to open the history on. */
  history?: string;
  /** A change request that the user came to look at. */
  edit?: string;
  /** "1": the user has just added the expense, and these people have been told. */
  added?: string;
  told?: string;
};

/** One expense of a house or trip in full: who paid, who owes what and why, and what became of it since. */
export function ExpenseView() {
  const { id, history, edit, added, told } = useLocalSearchParams<Params>();
  // The id comes from a link and may be missing or malformed, so it passes through recordId before
  // anything is loaded with it.
  const detail = useExpenseDetail(recordId(id));
  const { expense, group } = detail;
  const justAdded = added === '1';
  const scroller = useRef<ScrollView>(null);
  // Waits for the expense as well as the flag, so the greeting does not appear over a skeleton or
  // a page that was not found.
  useAddedToast(justAdded && expense !== null, told);

  return (
    <View style={{ flex: 1, backgroundColor: colors.card }}>
      <SheetTop title="Expense" onClose={() => goBackOr('/')} />
      <SheetScroll
        ref={scroller}
        contentContainerStyle={{ gap: space[3], paddingHorizontal: PAGE_PAD, paddingBottom: space[8] }}
      >
        {expense && group ? (
          <Page
            detail={{ ...detail, expense, group }}
            openHistory={history ?? null}
            requestId={edit ?? null}
            onScroll={(y) => scroller.current?.scrollTo({ y, animated: !reduceMotion() })}
          />
        ) : (
          <NotReady phase={detail.phase} error={detail.error} onRetry={detail.reload} />
        )}
      </SheetScroll>
    </View>
  );
}

type PageProps = {
  detail: LoadedExpense;
  openHistory: string | null;
  requestId: string | null;
  onScroll: (y: number) => void;
};

/**
 * Separate from ExpenseView because hooks cannot be called conditionally: here expense and group
 * are known to be present, so useExpenseSteps can rely on a loaded detail.
 */
function Page({ detail, openHistory, requestId, onScroll }: PageProps) {
  const { expense, group, people, history, isTrip, photoUrl } = detail;
  const steps = useExpenseSteps(detail);
  const [photoOpen, setPhotoOpen] = useState(false);
  // A ref and not state, since the position is only read when a comment asks to be shown and a
  // layout change should not cause another render.
  const commentsTop = useRef(0);
  // Null unless the bill is prorated and has both a start and an end, in which case the days
  // section appears.
  const period = billingPeriod(expense);

  return (
    <>
      {requestId && <RequestOutcome requests={expense.expense_edits} requestId={requestId} />}
      <PendingRequests detail={detail} steps={steps} />
      <MainCard detail={detail} />
      {period && <DaysSection detail={detail} period={period} />}
      <ExpenseHistory
        entries={history}
        person={people.faceOf}
        nameOf={people.firstNameOf}
        viewerId={people.viewerId}
        currency={group.currency}
        isTrip={isTrip}
        currentPhoto={expense.receipt_path ?? null}
        openEntryId={openHistory}
      />
      <ActionBar detail={detail} steps={steps} onShowPhoto={photoUrl ? () => setPhotoOpen(true) : null} />
      <View
        onLayout={({ nativeEvent }) => {
          // Measured against the parent view. Page returns a fragment, so wrapping its content in
          // another View would change what this number means and throw off the scrolling below.
          commentsTop.current = nativeEvent.layout.y;
        }}
      >
        <Comments
          expenseId={expense.id}
          groupId={group.id}
          members={detail.members}
          isKept={detail.isKept}
          tone={isTrip ? tripTone : houseTone}
          onShowMessage={(y) => {
            // y counts from the top of the comments, so their own offset is added. With the
            // comments at 600 and the message at 40, the target is 640 less COMMENT_ROOM; the
            // lower bound of 0 prevents scrolling past the top.
            onScroll(Math.max(0, commentsTop.current + y - COMMENT_ROOM));
            return true;
          }}
        />
      </View>
      {photoUrl && <PhotoLightbox uri={photoUrl} visible={photoOpen} onClose={() => setPhotoOpen(false)} />}
    </>
  );
}

type NotReadyProps = { phase: LoadPhase; error: Error | null; onRetry: () => void };

function NotReady({ phase, error, onRetry }: NotReadyProps) {
  if (phase === 'notFound') return <NotFoundState />;
  // Covers loading and being offline alike: the skeleton stays in both, and being offline adds the
  // notice with its retry above it.
  return (
    <View style={{ gap: space[3] }}>
      {phase === 'offline' && <OfflineNotice error={error} onRetry={onRetry} />}
      <SkeletonText title lines={2} />
      <SkeletonCard lines={4} style={{ marginBottom: 0 }} />
      <Panel>
        <SkeletonRows count={3} amount />
      </Panel>
    </View>
  );
}

/** Greets a new expense, once. */
function useAddedToast(due: boolean, told: string | undefined): void {
  const shown = useRef(false);
  useEffect(() => {
    // The effect runs again when told changes, and clearing the parameters below changes it. The
    // ref makes sure that the toast still appears only once while the page is mounted.
    if (!due || shown.current) return;
    shown.current = true;
    notifySuccess({ title: 'Added', line: told ? `${told} notified` : undefined });
    // A page loaded anew would say it again.
    router.setParams({ added: undefined, told: undefined });
  }, [due, told]);
}
