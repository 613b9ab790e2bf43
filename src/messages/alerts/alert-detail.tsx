/*
 * Shows one alert in a sheet, from loading to reacting and removing. The outer component fetches
 * the alert, records that the viewer has opened it and covers the waiting, offline and not-found
 * cases; once there is an alert, `Content` draws it. A face in the row of housemates opens the
 * picker, whose choice goes through `useReaction`: it is shown first, then saved, then the alert
 * is read again. The sender and the admins also get controls to change the end or remove the
 * alert.
 */
import { router } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { createOrder } from '@/core/backend/in-order';
import { loadPhase } from '@/core/data/load-phase';
import { useFocusData } from '@/core/data/use-focus-data';
import { isAdminOf } from '@/core/groups/find-member';
import { markPageRead } from '@/core/inbox/notifications';
import { useUnread } from '@/core/inbox/unread-count';
import { useSession } from '@/core/session/session-provider';
import { usePageSize } from '@/platform/page-size';
import { useConfirm } from '@/shell/confirm';
import { NotFoundState } from '@/shell/fallback/not-found';
import { useLeave } from '@/shell/navigation/leave';
import {
  Avatar,
  Button,
  colors,
  control,
  iconSize,
  MAX_FONT_SCALE_TIGHT,
  OfflineNotice,
  PAGE_PAD,
  pressedOpacity,
  radius,
  SHEET_HEADER_TOP,
  SheetScroll,
  space,
  Text,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { SkeletonText } from '@/ui/skeletons';
import { deleteAlert, fetchAlert, markAlertSeen, reactToAlert } from './alert-data';
import { AlertHousemates } from './alert-housemates';
import { useAlertPeople } from './alert-people';
import {
  alertEndDateLabel,
  alertEndsLabel,
  alertPostedLabel,
  type HouseAlertRecord,
  isAlertExpired,
  myReaction,
} from './alert-rules';
import { PICKER_HEIGHT, ReactionPicker } from './reaction-picker';

/**
 * This is a least height: a short message sits in the middle of a large block, and a long one
 * makes the block grow.
 */
const BODY_HEIGHT = 216;
/**
 * Besides the button's own size, this is the height of the header's row in the sum that limits the
 * scroll area, so a taller header needs that sum changed too.
 */
const CLOSE_SIZE = 32;
/** What stays of the screen above the tallest sheet. */
const LEAST_ABOVE = 48;

/** One alert: its words, who has opened it, and what they made of it. Opening it marks it as seen. */
export function AlertDetail({ id }: { id: string | null }) {
  const close = useLeave('/alerts');
  const userId = useSession().session?.user.id;
  const { refresh: refreshUnread } = useUnread();
  // Without an id nothing is fetched and the answer is null, the same as for an id that matches no
  // row, so both lead to the same waiting branch below.
  const {
    data: alert,
    loading,
    error,
    refresh,
    renewed,
  } = useFocusData(async () => (id ? fetchAlert(id) : null), [id]);
  // The two marks run side by side and neither holds up the screen. A refresh follows each, so
  // that the alert comes back with the viewer's own view and the unread count is read anew. A
  // rejected mark is swallowed: the alert can still be read without it.
  useEffect(() => {
    if (!id || !userId) return;
    markAlertSeen(id, userId).then(refresh, () => {});
    markPageRead(`/alert/${id}`).then(refreshUnread, () => {});
  }, [id, userId, refresh, refreshUnread]);
  // This return stands after the hooks because React needs the same hooks in the same order on
  // each render.
  if (!userId) return null;

  // An alert in hand comes before `loading` and `error`, so a reload that fails leaves the words
  // on screen instead of replacing them with a notice.
  if (alert) return <Content alert={alert} viewerId={userId} renewed={renewed} />;
  const phase = loadPhase({ found: false, loading, error });
  // The skeleton stays under the offline notice, since a retry may still bring the alert; it gives
  // way only to the not-found state.
  return (
    <View collapsable={false}>
      <Head onClose={close} />
      <View style={styles.waiting}>
        {phase === 'notFound' && <NotFoundState />}
        {phase === 'offline' && (
          <OfflineNotice error={error} onRetry={refresh} style={{ marginBottom: space[4] }} />
        )}
        {phase !== 'notFound' && <SkeletonText title lines={3} />}
      </View>
    </View>
  );
}

/**
 * Both the waiting sheet and the loaded one use this header, so the title and the close button
 * stay in place when the alert arrives.
 */
const Head = ({ onClose }: { onClose: () => void }) => (
  <View style={styles.head}>
    <Text variant="micro" role="heading" color={colors.textMuted}>
      House alert
    </Text>
    <Press
      label="Close"
      reach={6}
      onPress={onClose}
      style={styles.close}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name="close" size={iconSize.sm} color={colors.text} />
    </Press>
  </View>
);

/**
 * `renewed` returns a promise, because the pending reaction must stay on screen until the alert
 * has been read again.
 */
type ContentProps = { alert: HouseAlertRecord; viewerId: string; renewed: () => Promise<void> };

function Content({ alert, viewerId, renewed }: ContentProps) {
  const close = useLeave('/alerts');
  const safe = useSafeAreaInsets();
  const { height } = usePageSize();
  const { members, nameOf, shortNameOf, photoOf } = useAlertPeople();
  const confirm = useConfirm();
  const { chosen, react } = useReaction(alert, viewerId, renewed);
  // The picker's position is measured against this view, which is also the picker's parent.
  const sheet = useRef<View>(null);
  // The picker's corner within the sheet; null means that it is closed.
  const [picker, setPicker] = useState<{ x: number; y: number } | null>(null);

  const mine = alert.sender === viewerId;
  const name = nameOf(alert.sender);
  const who = mine ? 'You' : shortNameOf(alert.sender);
  const posted = alertPostedLabel(alert.created_at);
  // Decides three things together: the "Change" button, the "Remove alert" foot and how the space
  // at the bottom is shared out.
  const mayManage = mine || isAdminOf(members, viewerId);
  const footBottom = Math.max(safe.bottom, space[4]);
  // The height kept free under the scroll area. With the foot it is the foot's top padding, its
  // button and its bottom padding, and it must match the styles given to that foot below; without
  // the foot it is the safe inset alone.
  const footHeight = mayManage ? footBottom + space[3] + control.button : safe.bottom;

  // Places the picker's top edge one picker height and a small gap above the row. A row measured
  // at y = 500 gives 500 - PICKER_HEIGHT - space[2]. The empty dependency list holds because only
  // a ref and a state setter are used.
  const openPicker = useCallback((row: View) => {
    if (!sheet.current) return;
    row.measureLayout(sheet.current, (x, y) => setPicker({ x, y: y - PICKER_HEIGHT - space[2] }));
  }, []);

  // The confirmation shows the alert again as a card and is handed the deletion to run.
  async function remove(): Promise<void> {
    const card = {
      kind: 'line',
      title: alert.body,
      caption: `${who} · ${posted}`,
      person: { id: alert.sender, name, imageUrl: photoOf(alert.sender) },
    } as const;
    // The sheet closes only on a truthy answer; otherwise it stays open with the alert still in
    // it.
    if (await confirm('alert.remove', { card }, { run: () => deleteAlert(alert.id) })) close();
  }

  return (
    <View ref={sheet} collapsable={false}>
      <Head onClose={close} />
      <SheetScroll
        showsVerticalScrollIndicator={false}
        style={{
          maxHeight: height - safe.top - SHEET_HEADER_TOP - CLOSE_SIZE - space[4] - LEAST_ABOVE - footHeight,
        }}
        contentContainerStyle={{
          paddingHorizontal: PAGE_PAD,
          paddingBottom: PAGE_PAD + (mayManage ? 0 : safe.bottom),
        }}
      >
        <View style={styles.body}>
          <Text variant="title1" maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
            {alert.body}
          </Text>
        </View>
        <View style={styles.posted}>
          <Avatar size="sm" name={name} imageUrl={photoOf(alert.sender)} />
          <Text variant="caption" color={colors.textMuted} style={styles.free}>
            {`${who} posted this ${posted}`}
          </Text>
        </View>
        <View style={[styles.part, styles.ends]}>
          <Text variant="bodyStrong" style={styles.shrinks}>
            {alertEndsLabel(alert.expires_at) ?? 'Shown until someone removes it'}
          </Text>
          {mayManage ? (
            <Button
              title="Change"
              variant="ghost"
              small
              onPress={() => router.push(`/alert-until/${alert.id}`)}
              style={styles.change}
            />
          ) : (
            alert.expires_at &&
            !isAlertExpired(alert) && (
              <Text variant="caption" color={colors.textMuted}>
                {alertEndDateLabel(alert.expires_at)}
              </Text>
            )
          )}
        </View>
        <View style={styles.part}>
          <AlertHousemates
            alert={alert}
            members={members}
            viewerId={viewerId}
            chosen={chosen}
            onOpenPicker={openPicker}
          />
        </View>
      </SheetScroll>
      {mayManage && (
        <View style={{ paddingHorizontal: PAGE_PAD, paddingTop: space[3], paddingBottom: footBottom }}>
          <Button title="Remove alert" variant="danger" onPress={() => void remove()} />
        </View>
      )}
      {picker && (
        <ReactionPicker
          {...picker}
          chosen={chosen}
          onPick={(emoji) => void react(emoji)}
          onClose={() => setPicker(null)}
        />
      )}
    </View>
  );
}

/** The viewer's reaction shows at once, and falls back to the stored one when it could not be saved. */
function useReaction(alert: HouseAlertRecord, viewerId: string, renewed: () => Promise<void>) {
  // The wrapper tells two cases apart: null means nothing is being saved, while `{ emoji: null }`
  // means that a removal is. With a stored 👍 that the viewer takes back, `chosen` is then null at
  // once instead of 👍.
  const [pending, setPending] = useState<{ emoji: string | null } | null>(null);
  // Kept in state so that renders share one queue; a new queue per render would let quick choices
  // overtake each other.
  const [inOrder] = useState(createOrder);
  return {
    chosen: pending ? pending.emoji : myReaction(alert, viewerId),
    // Shows the choice, queues the save and, once it is saved, waits for the renewed alert before
    // letting go of the pending value. Letting go earlier would flash the old reaction.
    react: async (emoji: string | null) => {
      const mine = { emoji };
      setPending(mine);
      // After a refusal nothing waits for the alert, but it may be gone.
      await inOrder(() => reactToAlert(alert.id, viewerId, emoji)).then(renewed, () => void renewed());
      // Compares by identity, so a save clears only its own choice. Tap 👍, then ❤️: when 👍 is
      // done, the pending object is the one for ❤️ and stays until that save has ended.
      setPending((now) => (now === mine ? null : now));
    },
  };
}

const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingTop: SHEET_HEADER_TOP,
    paddingHorizontal: PAGE_PAD,
    paddingBottom: space[4],
  },
  close: {
    width: CLOSE_SIZE,
    height: CLOSE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: CLOSE_SIZE / 2,
    backgroundColor: colors.sunk,
  },
  waiting: { paddingHorizontal: PAGE_PAD, paddingBottom: space[6] },
  body: {
    minHeight: BODY_HEIGHT,
    justifyContent: 'center',
    padding: space[6],
    borderRadius: radius.md,
    backgroundColor: colors.accentWash,
  },
  posted: { flexDirection: 'row', alignItems: 'center', gap: space[2], marginTop: space[4] },
  free: { flex: 1 },
  shrinks: { flexShrink: 1 },
  // Its word ends where all else does.
  change: { marginRight: -space[6] },
  part: {
    marginTop: space[5],
    paddingTop: space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.border,
  },
  ends: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', minHeight: 40 },
});
