import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import {
  fetchNotifications,
  type InboxNotificationRecord,
  isUnread,
  markAllRead,
  markRead,
} from '@/core/inbox/notifications';
import { useUnread } from '@/core/inbox/unread-count';
import { fetchProfilesById } from '@/core/people/profiles';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { fetchThreads, withChats } from '@/feedback';
import { useInFront } from '@/shell/navigation/leave';
import { availableGroups, filterInbox, INBOX_PAGE, type InboxGroup, visibleInbox } from './inbox-groups';

export type InboxModel = ReturnType<typeof useInbox>;

/** What both inbox screens show and do. Rows count as read the moment they are opened. */
export function useInbox() {
  const userId = useSession().session?.user.id ?? null;
  const { unread, bump, refresh: recount } = useUnread();
  const inbox = useFocusData(async () => {
    const rows = await fetchInbox();
    void recount();
    return rows;
  }, [userId]);
  const [readHere, setReadHere] = useState<ReadonlySet<string>>(new Set());
  const [clearing, setClearing] = useState(false);
  const { chosen, size, pick, showMore } = usePlace();

  const items = useMemo(() => {
    const now = new Date().toISOString();
    return (inbox.data ?? []).map((row) =>
      isUnread(row) && readHere.has(row.id) ? { ...row, read_at: now } : row,
    );
  }, [inbox.data, readHere]);
  const fresh = items.filter(isUnread);
  useListFollowsCount(unread, inbox.data && fresh.length, inbox.refresh);
  const groups = availableGroups(items);
  const active = groups.some(({ key }) => key === chosen) ? chosen : null;

  /** A write that failed leaves its rows unread. */
  const unmark = (ids: string[]) => {
    setReadHere((marks) => new Set([...marks].filter((id) => !ids.includes(id))));
    bump(ids.length);
  };

  return {
    loaded: inbox.data !== null,
    error: inbox.error,
    refreshing: inbox.refreshing,
    refresh: inbox.refresh,
    items,
    fresh,
    groups,
    active,
    showChips: items.length > 0 && groups.length > 0,
    ...visibleInbox(filterInbox(items, active), size),
    clearing,
    pick,
    showMore,
    personFor: usePeople(items),

    pullToRefresh: () => {
      setReadHere(new Set());
      return inbox.pullToRefresh();
    },

    open: (row: InboxNotificationRecord) => {
      if (isUnread(row)) {
        setReadHere((marks) => new Set([...marks, row.id]));
        bump(-1);
        void markRead(row.id)
          .catch(() => unmark([row.id]))
          .then(recount);
      }
      if (row.path) router.push(row.path as never);
    },

    clearAll: async () => {
      const ids = fresh.map(({ id }) => id);
      setClearing(true);
      setReadHere(new Set(ids));
      bump(-ids.length);
      if (fresh[0]) await markAllRead(fresh[0].created_at).catch(() => unmark(ids));
      setClearing(false);
      void recount();
      void inbox.refresh();
    },
  };
}

/**
 * What the badge counts anew while the list is in front, as on coming back to the app, is to show in the list too: news,
 * and what was read on another phone.
 */
function useListFollowsCount(unread: number, listed: number | null, refresh: () => Promise<void>) {
  const inFront = useInFront();
  const known = useRef(unread);
  useEffect(() => {
    const change = unread - known.current;
    known.current = unread;
    if (listed === null || !inFront()) return;
    // Several answers in one chat are one row.
    if (change > 0 ? unread > listed : change < 0 && unread < listed) void refresh();
  }, [unread, listed, inFront, refresh]);
}

/** Notifications and, if they can be read, support chats; the newest first. */
async function fetchInbox(): Promise<InboxNotificationRecord[]> {
  const [notifications, threads] = await Promise.all([fetchNotifications(), fetchThreads().catch(() => [])]);
  return withChats(notifications, threads);
}

/** The chosen group and how much of it shows; both begin anew when the screen is left. */
function usePlace() {
  const [place, setPlace] = useState<{ chosen: InboxGroup | null; size: number }>({
    chosen: null,
    size: INBOX_PAGE,
  });
  const pick = useCallback((chosen: InboxGroup | null) => setPlace({ chosen, size: INBOX_PAGE }), []);
  useFocusEffect(useCallback(() => () => pick(null), [pick]));
  const showMore = () => setPlace(({ chosen, size }) => ({ chosen, size: size + INBOX_PAGE }));
  return { ...place, pick, showMore };
}

/** Names and photos of those behind the rows: housemates, and others as far as they can be looked up. */
function usePeople(items: readonly InboxNotificationRecord[]) {
  const members = useActiveMembers();
  const strangers = [...new Set(items.map(({ actor_id }) => actor_id))]
    .filter((id): id is string => id !== null && !members.some(({ user_id }) => user_id === id))
    .sort();
  const profiles = useFocusData(
    async () => (strangers.length ? fetchProfilesById(strangers) : new Map()),
    [strangers.join(',')],
  );
  return ({ actor_id }: InboxNotificationRecord): { name?: string; avatarUrl?: string } => {
    const member = memberOf(members, actor_id);
    if (member?.profile) {
      return { name: member.profile.name ?? undefined, avatarUrl: memberPhoto(member) ?? undefined };
    }
    const profile = actor_id ? profiles.data?.get(actor_id) : null;
    if (!profile || profile.deleted_at) return {};
    return { name: profile.name ?? undefined, avatarUrl: profile.avatar_url ?? undefined };
  };
}
