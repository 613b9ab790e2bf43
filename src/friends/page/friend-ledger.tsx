/*
 * Composes a dark band that folds as the log scrolls, an optional banner, the log or its empty
 * state, a bottom bar and the sheets. Ledger, extras and photos are loaded by hooks first, because
 * the actions are built from them and the banner, bar and sheets from the actions. Measured
 * heights travel the other way: band, banner and log report their layout to the room hook, which
 * works out how far the content must stand clear of the header. The open sheet is a single state
 * here, while the detail of one line keeps its own.
 */
import { type Href, router } from 'expo-router';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedRef } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { PublicProfile } from '@/core/people/profiles';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { useSession } from '@/core/session/session-provider';
import { InviteCardHost } from '@/inviting';
import { canRemind } from '@/money/iou';
import { monthYear } from '@/money/ledger-rows';
import type { Named } from '@/money/person-labels';
import type { DirectLedgerRow, LedgerFriendRecord } from '@/money/records';
import { isSettleUpIou } from '@/money/settle-up-iou';
import { Avatar, colors, HEADER_ROW, PAGE_PAD, PhotoLightbox, space, TightText } from '@/ui';
import { clipped } from '@/ui/base/clipped';
import { ledgerListSpacer, useHeaderCollapse, useRiseWithBand } from '@/ui/headers';
import { friendPhoto } from '@/ui/people';
import { useToastRoom } from '@/ui/toasts';
import { personInitials } from '../ledger/ledger-people';
import { heroBalance } from './hero-balance';
import { LedgerBand, OPEN_ESTIMATE } from './ledger-band';
import { ledgerBar } from './ledger-bar';
import { LedgerDetailSheet } from './ledger-detail-sheet';
import { LedgerBottom, ledgerBarStyle, ledgerGround } from './ledger-frame';
import { EmptyLog, LedgerLog } from './ledger-log';
import { type PersonOnPage, personOnPage } from './person';
import { AboutSheet, aboutLines, afterSheet, LedgerMenuSheet, PhotoMenuSheet } from './person-sheets';
import { CAN_PULL } from './pull-to-refresh';
import { statusBanner } from './status-banner';
import { useDirectLedger } from './use-direct-ledger';
import { useFriendExtras } from './use-friend-extras';
import { type LedgerActions, useLedgerActions } from './use-ledger-actions';
import { useLedgerDetail } from './use-ledger-detail';
import { useSamePerson } from './use-same-person';

type FriendLedgerProps = {
  /** The viewer's own row for the person; null for an account that is not in the viewer's ledger. */
  row: LedgerFriendRecord | null;
  /** Null for somebody kept by name. */
  profile: PublicProfile | null;
  /** The names of all who are in the viewer's ledger. */
  friends: readonly Named[];
  /** Reads them anew. */
  onChanged: () => void;
  /** Keeps both as they are while the page closes. */
  keepShown: (keep: boolean) => void;
};

/**
 * One value for all four, so opening one replaces another: choosing to view the photo from the
 * photo menu closes that menu in the same update.
 */
type OpenSheet = 'menu' | 'about' | 'photo menu' | 'photo' | null;

/** The page of one person: who owes whom, every line between them, and what can be done next. */
export function FriendLedgerScreen({ row, profile, friends, onChanged, keepShown }: FriendLedgerProps) {
  const { session, profile: me } = useSession();
  const viewerId = session?.user.id ?? '';
  const person = personOnPage(row, profile, friends);
  const { name, first, accountId, linked, isSelf } = person;

  // A person without a row still goes through this hook with a null id, since hooks can't be
  // called conditionally; the log is then replaced by its empty state.
  const ledger = useDirectLedger(row?.id ?? null);
  const { balance } = ledger;
  // Zero here means either settled or not loaded yet. Where the difference matters, `balance &&
  // balanceCents` is passed instead, which stays null until the balance is known.
  const balanceCents = balance?.balanceCents ?? 0;
  // Counts rows, not cents: twelve lines that cancel out leave 0 cents, yet there is a history to
  // speak of.
  const hasMoney = (balance?.rowCount ?? 0) > 0;
  const since = hasMoney && balance?.firstOn ? `Splitting since ${monthYear(balance.firstOn)}` : null;
  const extras = useFriendExtras({ accountId, profile, row, viewerId });
  const opened = useLedgerDetail(first, ledger.reload);
  const photos = useSignedPhotos([row?.avatar_path]);
  const photo = friendPhoto({ avatar_path: row?.avatar_path ?? null }, profile?.avatar_url, photos);
  const actions = useLedgerActions(person, {
    viewerId,
    viewerName: me?.name,
    photo,
    balanceCents: balance && balanceCents,
    // The ledger and the parent's record are separate copies, so both have to be held or released
    // together; otherwise one half of the page could change while the other stands still.
    keepShown: (keep) => {
      ledger.hold(keep);
      keepShown(keep);
    },
    onChanged: () => {
      // Reaches only what the parent loaded, the row and the names. The ledger is read by this
      // component's own hook and needs its own reload.
      onChanged();
      // An end of sharing puts a single line in the place of all.
      void ledger.reload();
    },
    setLastReminded: extras.setLastReminded,
  });

  // Given to the log for its pull, and to the menu as an entry only where `CAN_PULL` is false and
  // there is a row.
  const refresh = () => {
    onChanged();
    void ledger.pullToRefresh();
  };

  const [sheet, setSheet] = useState<OpenSheet>(null);
  const closeSheet = () => setSheet(null);
  const face = faceOf(person, photo, actions, setSheet);
  // When false, the band gets no `onAbout`, and with it the name loses both its press and its
  // chevron.
  const hasAbout = aboutLines(person, since).length > 0 || extras.groups.length > 0;

  // Wraps the plain invitation, so it must come after the actions. Its own `invite` then takes the
  // place of `inviteToShare` in the banner below, which works only because that key is written
  // after the `...actions` spread.
  const samePerson = useSamePerson(person, viewerId, actions.inviteToShare);
  const status = statusBanner({
    person,
    invite: extras.invite,
    samePerson: samePerson.question,
    ...actions,
    inviteToShare: samePerson.invite,
    answerSamePerson: (yes) => {
      // The answer is about the question now pending; with none there are no rows to join or to
      // keep apart.
      if (!samePerson.question) return;
      if (yes) actions.joinRows(samePerson.question);
      else samePerson.areTwo(samePerson.question);
    },
  });
  const bar = ledgerBar({
    person,
    invite: extras.invite,
    balanceCents: balance && balanceCents,
    ...actions,
  });
  // The room is reserved by whether a banner exists, not by its measured height alone, so `status`
  // has to be worked out first.
  const room = usePageRoom(status !== null);
  const [barHeight, setBarHeight] = useState(0);
  const [newestHeight, setNewestHeight] = useState(0);
  // What tells of a new line doesn't cover it.
  useToastRoom(barHeight + newestHeight);
  // Gives the IOU behind a line only if it belongs to a settle-up, and null for any other line.
  // The log and the detail sheet share this one test, so they agree on which lines are locked.
  const lockedIou = (line: DirectLedgerRow) => {
    const origin = ledger.ious.get(line.id);
    return origin && isSettleUpIou({ settlement_transfer_id: origin.transferId }, origin.status)
      ? origin
      : null;
  };

  return (
    <View style={[{ flex: 1, backgroundColor: colors.bg }, clipped]}>
      <LedgerBand
        collapse={room.collapse}
        name={name}
        face={
          <Avatar
            id={accountId ?? row?.id ?? ''}
            name={name}
            imageUrl={photo}
            initials={personInitials(name)}
            size="lg"
            outline
            busy={actions.photoBusy}
          />
        }
        facePress={face.press}
        onAbout={hasAbout ? () => setSheet('about') : undefined}
        balance={row && heroBalance({ balance, hasGroups: extras.groups.length > 0, first })}
        actions={
          isSelf ? [] : [{ icon: 'ellipsis-horizontal', label: 'More', onPress: () => setSheet('menu') }]
        }
        onExpandedHeight={room.setOpenHeight}
      />
      {status && (
        <Animated.View pointerEvents="box-none" onLayout={room.onBanner} style={room.bannerStyle}>
          {status}
        </Animated.View>
      )}
      <View style={{ height: room.headerHeight, backgroundColor: ledgerGround() }} />
      <LedgerBottom rounded={bar !== null}>
        {row && ledger.rows.length > 0 ? (
          <LedgerLog
            friend={first}
            ledger={ledger}
            since={since}
            lockedIou={lockedIou}
            scroll={room.scroll}
            collapse={room.collapse}
            room={room.beyondOldest}
            onLines={room.setLinesHeight}
            onNewest={setNewestHeight}
            onOpen={opened.setDetail}
            onRefresh={refresh}
          />
        ) : (
          <View style={{ flex: 1, paddingTop: room.aboveLog }}>
            <EmptyLog row={row} profile={profile} first={first} ledger={ledger} />
          </View>
        )}
      </LedgerBottom>
      {bar && (
        <View
          onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}
          style={ledgerBarStyle(room.bottomInset)}
        >
          <TightText>{bar}</TightText>
        </View>
      )}

      <LedgerMenuSheet
        visible={sheet === 'menu'}
        onClose={closeSheet}
        person={person}
        actions={actions}
        balanceCents={balance && balanceCents}
        hasMoney={hasMoney}
        onRefresh={row && !CAN_PULL ? refresh : null}
        showRemind={
          linked && extras.lastReminded !== undefined && canRemind(balanceCents, extras.lastReminded)
        }
      />
      <AboutSheet
        visible={sheet === 'about'}
        onClose={closeSheet}
        person={person}
        since={since}
        groups={extras.groups}
      />
      <PhotoMenuSheet
        visible={sheet === 'photo menu'}
        onClose={closeSheet}
        person={person}
        actions={actions}
        canAddPhoto={face.canAddPhoto}
        canRemovePhoto={face.canRemovePhoto}
        onView={photo ? () => setSheet('photo') : null}
      />
      <LedgerDetailSheet
        state={opened}
        friend={first}
        balanceCents={balanceCents}
        detailIou={opened.detail && lockedIou(opened.detail)}
        openSettleUp={(href) => afterSheet(opened.closeDetail, () => router.push(href as Href))}
      />
      {photo && <PhotoLightbox uri={photo} visible={sheet === 'photo'} onClose={closeSheet} />}
      {actions.friendInvite && <InviteCardHost ref={actions.cardRef} invite={actions.friendInvite} />}
    </View>
  );
}

/** What a press on the person's face does: an account has its own photo, anybody else the one that the viewer gives. */
function faceOf(
  { profile, row, accountId, first }: PersonOnPage,
  photo: string | null,
  actions: LedgerActions,
  open: (sheet: OpenSheet) => void,
) {
  const hasOwn = Boolean(profile?.avatar_url);
  // An account never gets a photo from the viewer, even when it has none of its own, and without a
  // row there is nowhere to keep one.
  const canAddPhoto = !hasOwn && row !== null && !accountId;
  // Doesn't ask about `accountId`: a photo given before the person was linked can still be taken
  // away, though not replaced.
  const canRemovePhoto = !hasOwn && Boolean(row?.avatar_path);
  const press = (label: string, onPress: () => void) => ({ label, onPress, busy: actions.photoBusy });
  const label = photo ? `${first}’s photo` : `Add a photo of ${first}`;
  // The first match wins. An own photo opens at once; a person kept by name without a photo goes
  // straight to picking one; a given photo opens the menu. An account with no photo at all yields
  // undefined, and the band then lets the face do what the name does.
  return {
    canAddPhoto,
    canRemovePhoto,
    press: hasOwn
      ? press(`View ${first}’s photo`, () => open('photo'))
      : canAddPhoto && !row?.avatar_path
        ? press(label, actions.changePhoto)
        : canAddPhoto || canRemovePhoto
          ? press(label, () => open('photo menu'))
          : undefined,
  };
}

/** Where the banner and the log stand below a header that folds. */
function usePageRoom(hasBanner: boolean) {
  const { top, bottom } = useSafeAreaInsets();
  const scroll = useAnimatedRef<Animated.ScrollView>();
  const collapse = useHeaderCollapse(scroll);
  // The height of the folded header, and also of the fixed spacer above the log. It doesn't change
  // while scrolling.
  const headerHeight = top + HEADER_ROW;
  // Starts from an estimate so that the first frame is laid out roughly right, then takes the
  // height that the band reports. Both include the top inset.
  const [openHeight, setOpenHeight] = useState(headerHeight + OPEN_ESTIMATE);
  const [bannerSpace, setBannerSpace] = useState(0);
  const [linesHeight, setLinesHeight] = useState(0);
  // `bannerSpace` keeps its last measurement after the banner has gone, so it counts only while
  // there is one.
  const banner = hasBanner ? bannerSpace : 0;
  // What the open band covers beyond the fixed spacer: an open height of 340 over a header of 100
  // leaves 240. A measurement smaller than the header gives 0 and not a negative padding.
  const extra = Math.max(0, openHeight - headerHeight);
  const rise = useRiseWithBand(collapse);
  // The banner is positioned absolutely and takes no space in the layout, so its height is added
  // by hand: 240 of band and 60 of banner put the empty state 300 down. The scrolling log gets a
  // spacer instead, which also depends on the viewport and on the height of its lines.
  return {
    scroll,
    collapse,
    headerHeight,
    bottomInset: bottom,
    setOpenHeight,
    setLinesHeight,
    aboveLog: extra + banner,
    beyondOldest: ledgerListSpacer(collapse.viewportHeight, extra, banner, linesHeight),
    onBanner: useCallback(
      ({ nativeEvent }: { nativeEvent: { layout: { height: number } } }) =>
        setBannerSpace(nativeEvent.layout.height),
      [],
    ),
    bannerStyle: [
      {
        position: 'absolute',
        zIndex: 1,
        top: openHeight,
        left: 0,
        right: 0,
        gap: space[2],
        paddingHorizontal: PAGE_PAD,
        paddingVertical: space[3],
        backgroundColor: colors.bg,
      } as const,
      rise,
    ],
  };
}
