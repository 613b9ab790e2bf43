/*
 * Shows the conversation of a trip as a sheet and keeps it current while it is open. The group
 * supplies the members and the stored pin, useTripComms supplies the messages, and realtime events
 * decide which of the two is loaded again. Scrolling runs through one shared ref, stickToEnd:
 * jumping to a message switches it off and sending switches it on. The hooks at the end handle the
 * pin, its message and the read state.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import { type ExpenseCommentRecord, fetchGroupMessage, setPinnedMessage } from '@/core/comments/comments';
import { useAnswer } from '@/core/data/use-answer';
import { useGroup } from '@/core/groups/use-group';
import { markPageRead } from '@/core/inbox/notifications';
import { useUnread } from '@/core/inbox/unread-count';
import { type GroupChangeEvent, useGroupRealtime } from '@/core/live/use-group-realtime';
import { useSession } from '@/core/session/session-provider';
import { type MessageLogHandle, PinnedBar, TripCommsComposer, TripCommsLog, useTripComms } from '@/messages';
import { showProblem } from '@/shell/alerts';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { goBackOr } from '@/shell/navigation/leave';
import { colors, PAGE_PAD, SHEET_HEADER_TOP, SheetHeader, space } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { MessageScroll } from '@/ui/chat';

/** What stays above a message that is scrolled to. */
const MESSAGE_ROOM = space[3];

/** The talk of a whole trip, live. */
export function TripComms() {
  // Can be null, which is why the close target and the composer check it.
  const tripId = recordId(useLocalSearchParams().group);
  const viewerId = useSession().session?.user.id ?? null;
  const { group: trip, members, phase, refresh: refreshTrip } = useGroup(tripId);
  const comms = useTripComms(tripId, viewerId, members);
  const { pinnedId, pin } = usePin(tripId, trip?.pinned_message_id ?? null, refreshTrip);
  const pinned = usePinnedMessage(pinnedId, comms.messages, comms.booting);
  // Has no dependency list, so it runs after every render and not just on opening.
  useEffect(() => comms.markSeen());
  useTalkRead(tripId);

  useGroupRealtime(
    tripId,
    {
      // Looks at the whole batch before acting, so each refresh is asked for at most once per
      // burst. Three new comments cause one comms refresh and no trip refresh; a change in houses
      // causes both.
      onBurst(events) {
        const changed = (...tables: GroupChangeEvent['table'][]) =>
          events.some(({ table }) => tables.includes(table));
        if (changed('houses', 'house_members')) void refreshTrip();
        // True for updates and deletions of expenses. A burst with nothing but a new expense
        // triggers no refresh here.
        const renamed = events.some(({ table, type }) => table === 'expenses' && type !== 'INSERT');
        if (renamed || changed('expense_comments', 'houses')) void comms.refresh();
      },
      // Loads both again, because changes made before the channel was joined do not arrive as
      // events.
      onJoined() {
        void refreshTrip();
        void comms.refresh();
      },
    },
    true,
    'comms',
  );

  const scroller = useRef<ScrollView>(null);
  const log = useRef<MessageLogHandle>(null);
  const stickToEnd = useRef(true);
  // Stops following the end first, so that the jump is not pulled back down. PAGE_PAD is added for
  // the padding above the log, and the clamp keeps a message near the top from giving a negative
  // offset.
  const show = (y: number) => {
    stickToEnd.current = false;
    scroller.current?.scrollTo({
      y: Math.max(0, PAGE_PAD + y - MESSAGE_ROOM),
      animated: !reduceMotion(),
    });
    return true;
  };

  // Stays below the hooks, since React needs the same hooks to run on each render.
  if (phase === 'notFound')
    return <GroupToCome phase={phase} error={null} refresh={refreshTrip} title="Comms" sheet />;
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <View
        style={{
          gap: space[2],
          paddingTop: SHEET_HEADER_TOP,
          paddingHorizontal: PAGE_PAD,
          paddingBottom: space[2],
        }}
      >
        <SheetHeader title="Comms" onClose={() => goBackOr(tripId ? `/trip/${tripId}` : '/travel')} />
        {pinned && (
          <PinnedBar message={pinned} members={members} onPress={() => log.current?.show(pinned.id)} />
        )}
      </View>
      <MessageScroll ref={scroller} follow={stickToEnd} contentContainerStyle={{ padding: PAGE_PAD }}>
        <TripCommsLog
          logRef={log}
          comms={comms}
          waiting={phase === 'loading'}
          members={members}
          viewerId={viewerId}
          pinnedId={pinnedId}
          onPin={(message) => void pin(message)}
          onShowMessage={show}
          onOpenExpense={(id) => router.push(`/expense-view/${id}?group=${tripId}`)}
        />
      </MessageScroll>
      {tripId && (
        <TripCommsComposer
          comms={comms}
          groupId={tripId}
          members={members}
          viewerId={viewerId}
          onSent={() => {
            // Sending resumes following, even if the viewer had jumped to an older message.
            stickToEnd.current = true;
          }}
        />
      )}
    </View>
  );
}

/** The pin shows where it will be before the backend has answered, and falls back when it refuses. */
function usePin(tripId: string | null, stored: string | null, refreshTrip: () => Promise<unknown>) {
  // The id is wrapped in an object to tell two cases apart: { id: null } means shown as unpinned,
  // while a bare null means there is no override and the stored pin applies.
  const [override, setOverride] = useState<{ id: string | null } | null>(null);
  const pin = async (message: ExpenseCommentRecord | null): Promise<void> => {
    if (!tripId) return;
    setOverride({ id: message?.id ?? null });
    try {
      await setPinnedMessage(tripId, message?.id ?? null);
      // Awaited before the override is dropped, so that the stored pin has had its refresh and the
      // old one does not flash up.
      await refreshTrip();
    } catch (error) {
      showProblem({
        title: message ? 'Couldn’t pin that message' : 'Couldn’t unpin that message',
        error,
        ghost: 'chat',
        retry: () => void pin(message),
      });
    }
    // Reached after success and failure alike. After a refusal this brings the stored pin back
    // into view.
    setOverride(null);
  };
  return { pinnedId: override ? override.id : stored, pin };
}

/** Nothing that was read here waits in the inbox. */
function useTalkRead(tripId: string | null): void {
  const { refresh } = useUnread();
  useEffect(() => {
    if (!tripId) return;
    // The unread count is refreshed once the page is marked read; a failure of the marking is
    // swallowed without a message.
    const read = () => void markPageRead(`/trip/${tripId}?tab=comms`).then(refresh, () => {});
    read();
    // Returned as the cleanup, so it runs again on leaving and covers messages that arrived while
    // the talk was open.
    return read;
  }, [tripId, refresh]);
}

/** From the loaded messages, or fetched by itself when it is older than they are. */
function usePinnedMessage(id: string | null, messages: readonly ExpenseCommentRecord[], booting: boolean) {
  const loaded = messages.find((message) => message.id === id) ?? null;
  // Passes null in place of the id while the messages are still booting, so a pinned message that
  // is about to arrive with them is not requested separately.
  const fetched = useAnswer(loaded || booting ? null : id, fetchGroupMessage);
  return loaded ?? fetched ?? null;
}
