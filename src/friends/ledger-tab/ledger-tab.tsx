/*
 * Shows what the user and their friends owe each other: a net figure on top, ways to start an
 * entry, and a row for each friend. useLedgerTab supplies the data, and the scroll position is
 * shared by the hero and the ground behind the list. The header chooses between skeletons, a
 * notice and an empty state by whether there is data, an error or a long wait. Remembered rows
 * stay visible when a refresh fails, with the notice above them.
 */
import { type Href, router, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { SPLIT_BILLS_LAUNCHED, TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { useSession } from '@/core/session/session-provider';
import { plural } from '@/money/text';
import { onBandOf } from '@/shell/tabs/section-band';
import { RAIL_BOTTOM_INSET, SectionPage, SHEET_BLEED, SheetGround, TopZone } from '@/shell/tabs/section-page';
import {
  avatarSize,
  Button,
  colors,
  EmptyState,
  Hero,
  OfflineNotice,
  PAGE_PAD,
  Row,
  radius,
  SectionTitle,
  SkeletonHeroBlock,
  space,
  TAB_HERO,
  Text,
} from '@/ui';
import { ListEntrance } from '@/ui/base/fade-in';
import { useEntranceWindow } from '@/ui/base/use-entrance-window';
import { Press } from '@/ui/controls/press';
import { useDriftingHero } from '@/ui/headers';
import { ledgerChipText, ledgerCounts } from '@/ui/headers/hero-chip-text';
import { SkeletonRows } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import { heroLabel, type LedgerPerson } from '../ledger/ledger-people';
import { PersonRow } from './person-row';
import { useLedgerTab } from './use-ledger-tab';

const BAND = onBandOf('friends');
/**
 * How long a first load may show skeletons, in milliseconds, before the offline notice takes their
 * place.
 */
const SLOW_MS = 1200;

/** What the user and their friends owe each other. */
export function LedgerTab() {
  const { session, house } = useSession();
  // The key remounts everything when another user signs in, so no state of the former user is
  // carried over. Without a session nothing is drawn.
  return session && <UserLedger key={session.user.id} userId={session.user.id} hasHouse={house !== null} />;
}

function UserLedger({ userId, hasHouse }: { userId: string; hasHouse: boolean }) {
  const { ledger, waiting, people, netCents, usernameOf, photoOf } = useLedgerTab(userId);
  const { onScroll, heroStyle, scrollY } = useDriftingHero();
  const entranceDelay = useEntranceWindow(people.length > 0);
  // Just a wait with nothing to show counts; a refresh over existing data never turns slow.
  const slow = useSlow(!ledger.data);
  const counts = ledgerCounts(people.map(({ cents }) => cents));
  const notice = <OfflineNotice error={ledger.error} onRetry={ledger.refresh} />;

  // Passed to the list as an element. A component function created on each render would be a new
  // type to the list each time, and the header would remount. Without data, the notice and the
  // skeletons exclude each other: an error shows the notice at once, a mere wait shows it after
  // SLOW_MS. The hero gets the size of the net figure, so its label has to tell the direction.
  const head = (
    <>
      <TopZone style={[{ paddingHorizontal: PAGE_PAD }, heroStyle]}>
        {ledger.data ? (
          <Hero
            block={TAB_HERO}
            variant="title1"
            label={heroLabel(netCents)}
            cents={Math.abs(netCents)}
            color={BAND.text}
            labelColor={BAND.muted}
            chip={ledgerChipText(counts.oweYou, counts.youOwe)}
          />
        ) : (
          <SkeletonHeroBlock onColor={BAND.text} />
        )}
      </TopZone>
      <View style={styles.sheetTop}>
        <Steps />
        <Links waiting={waiting} hasHouse={hasHouse} />
        {!ledger.data && (ledger.error || slow) && notice}
        {!ledger.data && !ledger.error && !slow && <SkeletonRows count={4} avatar={avatarSize.md} amount />}
        {ledger.data && !people.length && <NobodyYet />}
        {people.length > 0 && <SectionTitle detail={String(people.length)}>Friends</SectionTitle>}
        {people.length > 0 && ledger.error && notice}
      </View>
    </>
  );

  return (
    <SectionPage routeName="friends">
      <SheetGround scrollY={scrollY} />
      <Animated.FlatList<LedgerPerson>
        data={people}
        keyExtractor={({ friend }) => friend.id}
        renderItem={({ item, index }) => (
          <ListEntrance delay={entranceDelay(index)} style={{ backgroundColor: colors.sunk }}>
            <PersonRow
              person={item}
              username={usernameOf(item.friend)}
              photo={photoOf(item.friend)}
              first={index === 0}
            />
          </ListEntrance>
        )}
        ListHeaderComponent={head}
        ListFooterComponent={<View style={styles.sheetEnd} />}
        ListFooterComponentStyle={{ flexGrow: 1 }}
        contentContainerStyle={{ flexGrow: 1 }}
        refreshControl={
          <AppRefreshControl
            refreshing={ledger.refreshing}
            onRefresh={ledger.pullToRefresh}
            tintColor={BAND.muted}
          />
        }
        onScroll={onScroll}
        scrollEventThrottle={16}
        initialNumToRender={10}
        windowSize={7}
      />
    </SectionPage>
  );
}

/**
 * Used by the buttons on top and by the empty state, so both lead to the same screens.
 */
const splitBill = () => router.push('/new-split');
const logIou = () => router.push('/personal-entry');

/** Narrow phones have room for both titles only with little space around them. */
const stepStyle: ViewStyle = { flex: 1, paddingHorizontal: space[2] };

/**
 * Each button takes an equal share of the row. With split bills switched off, the IOU button is
 * alone and fills the width.
 */
const Steps = () => (
  <Row style={{ gap: space[3], alignItems: 'stretch' }}>
    {SPLIT_BILLS_LAUNCHED && (
      <Button title="Split a bill" icon="receipt-outline" onPress={splitBill} style={stepStyle} />
    )}
    <Button
      title="Log an IOU"
      icon="swap-horizontal-outline"
      variant="secondary"
      onPress={logIou}
      style={stepStyle}
    />
  </Row>
);

function Links({ waiting, hasHouse }: { waiting: number; hasHouse: boolean }) {
  // The label is also the key of each link, so no two may be the same.
  const links: { label: string; href: Href }[] = [];
  // With nothing waiting the link is left out, so it never announces zero invitations.
  if (waiting > 0) links.push({ label: `${plural(waiting, 'invitation')} waiting`, href: '/people' });
  // Offered to users without a house, and just when travel is switched on.
  if (TRAVEL_LAUNCHED && !hasHouse) links.push({ label: 'Trips', href: '/travel' });
  if (SPLIT_BILLS_LAUNCHED) links.push({ label: 'How splitting works', href: '/split-intro?replay=1' });
  return (
    <Row style={{ flexWrap: 'wrap', justifyContent: 'center', columnGap: space[5], rowGap: space[2] }}>
      {links.map(({ label, href }) => (
        <Press key={label} label={label} role="link" reach={space[3]} onPress={() => router.push(href)}>
          <Text variant="caption" color={colors.textMuted}>
            {label}
          </Text>
        </Press>
      ))}
    </Row>
  );
}

/**
 * Its action follows the same flag as the buttons above, so it never leads to a split that is
 * switched off.
 */
const NobodyYet = () => (
  <EmptyState
    ghost="rows"
    badge="0"
    title="No shared bills yet"
    hint="Split something with a housemate or a friend and it shows up here"
    action={
      SPLIT_BILLS_LAUNCHED
        ? { title: 'Split a bill', onPress: splitBill }
        : { title: 'Log an IOU', onPress: logIou }
    }
  />
);

/** True once something has been awaited for so long that the user should be told. Tabs load only when they show. */
function useSlow(waiting: boolean): boolean {
  const [slow, setSlow] = useState(false);
  // useCallback is needed here: useFocusEffect runs again whenever its callback changes, so a new
  // function on each render would keep restarting the timer.
  useFocusEffect(
    useCallback(() => {
      if (!waiting) return;
      const timer = setTimeout(() => setSlow(true), SLOW_MS);
      return () => clearTimeout(timer);
    }, [waiting]),
  );
  // The state is not set back when the data arrives; joining it with waiting hides the notice in
  // that same render.
  return waiting && slow;
}

/**
 * The list content and sheetEnd both grow, so the sheet colour reaches the bottom even under a
 * short list. sheetEnd adds SHEET_BLEED as padding and takes the same amount off as margin, which
 * carries the colour further down without making the content longer by it.
 */
const styles = StyleSheet.create({
  sheetTop: {
    backgroundColor: colors.sunk,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
    padding: PAGE_PAD,
    paddingBottom: 0,
    gap: space[4],
  },
  sheetEnd: {
    flexGrow: 1,
    paddingBottom: RAIL_BOTTOM_INSET + SHEET_BLEED,
    marginBottom: -SHEET_BLEED,
    backgroundColor: colors.sunk,
  },
});
