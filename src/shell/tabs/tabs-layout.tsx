/*
 * Lays out the app's tabs and the band behind them. The tabs open to this user give the band its
 * colours, and a context hands these, with one shared swipe position, to the status bar, the
 * surface and the header. Swipe events set a ref that the rail reads to tell the end of a swipe
 * from other changes of page. Each page sits in its own failure boundary and is drawn in turn, the
 * focused one first.
 */
import { useIsFocused } from 'expo-router';
import { TopTabs } from 'expo-router/js-top-tabs';
import { StatusBar } from 'expo-status-bar';
import { type ReactNode, type RefObject, useContext, useDeferredValue, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { runOnJS, useAnimatedReaction, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useUnread } from '@/core/inbox/unread-count';
import { useSession } from '@/core/session/session-provider';
import { useSwipes } from '@/platform/swipes';
import { FailureBoundary } from '@/shell/fallback/failure-boundary';
import { InFront } from '@/shell/navigation/in-front';
import { ServiceNoticeBanner } from '@/shell/notices/service-notice-banner';
import { HEADER_ROW } from '@/ui';
import { clipped } from '@/ui/base/clipped';
import { InSightContext } from '@/ui/base/in-front';
import { reduceMotion } from '@/ui/base/motion';
import { MENU_VEIL } from '@/ui/controls/plus-menu';
import { bandInkAt } from './band-rules';
import { homeWhenGone } from './home-when-gone';
import { BandSurface, SectionBandProvider, useSectionBand, useSectionBandSource } from './section-band';
import { SectionPlaceholder } from './section-page';
import { HoviTopRail, type TabBarInputs } from './tab-rail';

type Tab = { name: string; title: string; needsHouse?: true };

type TabFrame = { route: { name: string }; options: { title?: string }; children: ReactNode };

/**
 * The order here is the order of the pages and labels. Names must have no comma, since the band
 * joins them into a key and splits it again. `homeWhenGone` redirects navigation to a missing tab
 * only if HOUSE_TABS lists it, so tabs marked `needsHouse` belong there too.
 */
const TABS: readonly Tab[] = [
  { name: 'hovi', title: 'Hovi' },
  { name: 'index', title: 'Home' },
  { name: 'activity', title: 'Activity', needsHouse: true },
  { name: 'friends', title: 'Ledger' },
  { name: 'house', title: 'House', needsHouse: true },
  { name: 'settings', title: 'Settings' },
  { name: 'talk', title: 'Inbox' },
];

/** A browser would take a swipe to the right for its way back. */
const swipeArea = { flex: 1, touchAction: 'pan-y' } as ViewStyle;

/** The app's main screen: its sections side by side, under their labels. Nothing of it is there while signed out. */
export function TabsLayout() {
  const { session, house } = useSession();
  const hasHouse = house !== null;
  const swipes = useSwipes();
  // A ref, because swipes change it between renders and nothing drawn depends on it.
  const settling = useRef(false);
  // This filter must agree with the guards on the screens below: the band counts in pages, so one
  // name too many would shift the colours of the tabs after it. Without a house, `friends` moves
  // from 3 to 2.
  const names = TABS.filter(({ needsHouse }) => hasHouse || !needsHouse).map(({ name }) => name);
  const band = useSectionBandSource(names, names.indexOf('index'));
  return (
    <SectionBandProvider value={band}>
      <BandStatusBar />
      <BandSurface style={swipeArea}>
        {session && (
          <TopTabs
            initialRouteName="index"
            style={clipped}
            backBehavior="initialRoute"
            // "auto" would also take the focus from a page that opens over the tabs.
            keyboardDismissMode="on-drag"
            UNSTABLE_router={homeWhenGone}
            tabBar={(inputs: TabBarInputs) => <TabsHeader {...inputs} settling={settling} />}
            screenListeners={{
              // A new touch withdraws what the last swipe allowed, so a page that the finger
              // merely drags close to its place isn't opened.
              swipeStart: () => {
                settling.current = false;
              },
              // From now on the next page to come within reach of its place is navigated to, and
              // the rail then clears the flag.
              swipeEnd: () => {
                settling.current = true;
              },
            }}
            screenOptions={{
              swipeEnabled: swipes,
              animationEnabled: !reduceMotion(),
              lazy: true,
              lazyPreloadDistance: 1,
              lazyPlaceholder: SectionPlaceholder,
              sceneStyle: { backgroundColor: 'transparent' },
            }}
            screenLayout={({ route, options, children }: TabFrame) => (
              <InFront name={options.title}>
                <FailureBoundary tags={{ where: 'section-error-boundary', section: route.name }}>
                  <InTurn>{children}</InTurn>
                </FailureBoundary>
              </InFront>
            )}
          >
            {TABS.map(({ name, title, needsHouse }) => (
              <TopTabs.Protected key={name} guard={hasHouse || !needsHouse}>
                <TopTabs.Screen name={name} options={{ title }} />
              </TopTabs.Protected>
            ))}
          </TopTabs>
        )}
      </BandSurface>
    </SectionBandProvider>
  );
}

/** The page that was asked for is drawn first, and then those beside it. */
function InTurn({ children }: { children: ReactNode }) {
  const inFront = useIsFocused();
  // The second argument is the value for the first render. A focused page starts with true; any
  // other starts with false, and React brings the true in a later render of low priority.
  const hasTurn = useDeferredValue(true, inFront);
  // Only ever goes from false to true, so a page once drawn keeps its content and state when the
  // user moves on.
  const [isDrawn, setIsDrawn] = useState(inFront);
  // It stays, also when it is left before a slow phone has come to its turn.
  if (!isDrawn && (hasTurn || inFront)) setIsDrawn(true);
  return isDrawn ? children : <SectionPlaceholder />;
}

function TabsHeader(inputs: TabBarInputs & { settling: RefObject<boolean> }) {
  const { top } = useSafeAreaInsets();
  // Badges are keyed by route name, here the tab titled Inbox; names without an entry count as 0
  // and get no badge.
  const { unread } = useUnread();
  // Needs the provider above it, which `TabsLayout` supplies. The veil is drawn last to lie over
  // labels and notice alike, and takes no touches, so what is under it can still be pressed.
  const { veil } = useSectionBand()!;
  const dimmed = useAnimatedStyle(() => ({ opacity: veil.value }));
  return (
    <View role="navigation" style={{ paddingTop: top }}>
      <View style={{ height: HEADER_ROW }}>
        <HoviTopRail {...inputs} badges={{ talk: unread }} />
      </View>
      <ServiceNoticeBanner tabIndex={inputs.state.index} />
      <Animated.View style={[StyleSheet.absoluteFill, styles.veil, dimmed]} />
    </View>
  );
}

/** Keeps the system bar readable over the band, as long as no other screen covers the tabs. */
function BandStatusBar() {
  const { position, stops, inks } = useSectionBand()!;
  // Ink runs from 0 for light text to 1 for dark, and the bar can only be one or the other, so it
  // turns halfway. Between a light band and a dark one, position 0.4 gives ink 0.6 and dark icons,
  // 0.6 gives 0.4 and light ones.
  const [dark, setDark] = useState(() => bandInkAt(position.value, stops, inks) > 0.5);
  // Watches every move of the swipe but sets state only when the answer flips, which spares a
  // render per frame. `stops` and `inks` are dependencies because a house gained or lost replaces
  // both.
  useAnimatedReaction(
    () => bandInkAt(position.value, stops, inks) > 0.5,
    (next, previous) => {
      if (next !== previous) runOnJS(setDark)(next);
    },
    [stops, inks],
  );
  return useContext(InSightContext) ? <StatusBar style={dark ? 'dark' : 'light'} /> : null;
}

const styles = StyleSheet.create({ veil: { backgroundColor: MENU_VEIL, pointerEvents: 'none' } });
