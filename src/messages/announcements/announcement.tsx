/*
 * Shows one announcement as a chat bubble with reactions, and marks it read once it has been
 * fetched. `useAnnouncement` holds all the state and the screen only draws it: gaining the focus
 * runs `load`, which fetches the record and its reaction counts together and sets the phase. A tap
 * on a reaction goes through `react`, which changes the counts on screen first and saves second;
 * if saving fails it puts the old counts back and loads again.
 */
import { type Href, router, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { isInAppPath, type ReactionCount, toggleReaction } from '@/core/announcements/reactions';
import { useUnread } from '@/core/inbox/unread-count';
import { failureWords } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { dayLabel } from '@/feedback';
import { timeOnPhone } from '@/money/dates';
import { NotFoundState } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { Button, colors, OfflineNotice, PAGE_PAD, SheetScroll, space } from '@/ui';
import { ChatBubble, DayStamp, ThreadHeader } from '@/ui/chat';
import { SkeletonChat } from '@/ui/skeletons';
import { showToast } from '@/ui/toasts';
import {
  type AnnouncementRecord,
  fetchAnnouncement,
  fetchReactionCounts,
  markAnnouncementRead,
  setReaction,
} from './announcement-data';
import { AnnouncementReactions } from './announcement-reactions';

type Phase = 'loading' | 'missing' | 'offline' | 'ready';

/** One message of the maker's, as a chat; opening it counts as reading it. */
export function AnnouncementScreen({ id }: { id: string | null }) {
  const { phase, error, announcement, counts, load, react, canReact } = useAnnouncement(id);
  // A record without a title is named after its kind: 'news' gives "News", any other kind "From
  // Hovi". The title stays empty until there is a record.
  const title = announcement
    ? (announcement.title ?? (announcement.kind === 'news' ? 'News' : 'From Hovi'))
    : '';
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <ThreadHeader title={title} wholeTitle onClose={() => goBackOr('/')} />
      <SheetScroll contentContainerStyle={{ gap: space[4], padding: PAGE_PAD }}>
        {phase === 'missing' && <NotFoundState />}
        {phase === 'offline' && <OfflineNotice error={error} onRetry={load} />}
        {phase === 'loading' && <SkeletonChat count={2} faces oneSided />}
        {announcement && (
          <>
            <DayStamp label={dayLabel(announcement.created_at)} />
            <ChatBubble mine={false} text={announcement.body} time={timeOnPhone(announcement.created_at)}>
              <AnnouncementReactions
                counts={counts}
                disabled={!canReact}
                onToggle={(emoji) => void react(emoji)}
              />
            </ChatBubble>
            {isInAppPath(announcement.link) && (
              <Button
                title="Open"
                variant="secondary"
                onPress={() => router.push(announcement.link as Href)}
              />
            )}
          </>
        )}
      </SheetScroll>
    </View>
  );
}

function useAnnouncement(id: string | null) {
  const userId = useSession().session?.user.id ?? null;
  const { refresh: recount } = useUnread();
  // `load` returns at once without an id, so the phase has to start at 'missing' or the skeleton
  // would never go away.
  const [phase, setPhase] = useState<Phase>(id ? 'loading' : 'missing');
  const [error, setError] = useState<unknown>(null);
  const [announcement, setAnnouncement] = useState<AnnouncementRecord | null>(null);
  const [counts, setCounts] = useState<ReactionCount[]>([]);
  const [saving, setSaving] = useState(false);

  const load = useCallback(async () => {
    if (!id) return;
    try {
      // The counts are optional: their failure turns into null and the announcement still shows. A
      // failure of `fetchAnnouncement` rejects the pair and ends in the catch.
      const [found, tallies] = await Promise.all([
        fetchAnnouncement(id),
        fetchReactionCounts(id).catch(() => null),
      ]);
      setAnnouncement(found);
      setPhase(found ? 'ready' : 'missing');
      if (!found) return;
      if (tallies) setCounts(tallies);
      // Not awaited, so a failed mark can't reach the catch below and look like a failed load.
      // `recount` runs either way.
      void markAnnouncementRead(id).then(recount, recount);
    } catch (failure) {
      setError(failure);
      // Once an announcement is on screen, a later load that fails leaves it there.
      setPhase((shown) => (shown === 'ready' ? shown : 'offline'));
    }
  }, [id, recount]);
  useFocusEffect(
    useCallback(() => {
      // The braces keep the promise from being returned, as a focus effect takes what it gets back
      // for a cleanup function.
      void load();
    }, [load]),
  );

  const react = async (emoji: string): Promise<void> => {
    // One save at a time, so `before` can't hold the unsaved result of another tap.
    if (!id || !userId || saving) return;
    const before = counts;
    // Read before the toggle, because `setReaction` is given the wanted state: an emoji that is
    // already mine is sent as false, a new one as true.
    const mine = counts.some((count) => count.emoji === emoji && count.mine);
    setCounts(toggleReaction(counts, emoji));
    setSaving(true);
    try {
      await setReaction(id, userId, emoji, !mine);
    } catch (error) {
      setCounts(before);
      showToast(failureWords(error, 'Couldn’t save that reaction.'));
      void load(); // it may have been withdrawn
    }
    setSaving(false);
  };
  return { phase, error, announcement, counts, load, react, canReact: userId !== null };
}
