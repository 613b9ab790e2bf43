/*
 * Walks through the introduction as a row of pages that scroll sideways, one window wide each. The
 * scroll position leads: swiping and the Next button both just move the pager, and the page number
 * follows once the scroll has come to rest, which updates the dots, the button and the page that
 * is active. Skip and the last page's button share one `finish`, which records that the tour was
 * seen, on the account too if there is a session, and then replaces the route.
 */
import { useRouter } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { markPreAuthTourSeen } from '@/core/flags/pre-auth-tour';
import { updateProfile } from '@/core/people/profiles';
import { useSession } from '@/core/session/session-provider';
import { PageContents } from '@/first-run/pager';
import { PendingInviteBanner } from '@/first-run/sign-in';
import { twoDigits } from '@/money/text';
import { showProblem } from '@/shell/alerts';
import { Button, colors, PAGE_PAD, radius, space, Text } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { Icon } from '@/ui/icons/icon';
import { useToastsAbove } from '@/ui/toasts';
import { ReceiptDemo, useReceiptDemo } from './receipt-demo';
import { TOUR_PAGES, type TourPage } from './tour-pages';

const LAST = TOUR_PAGES.length - 1;
/**
 * How long the pager has to be silent before it counts as resting. Scroll events are throttled to
 * 16 ms, so several would have to be missing in a row before a moving pager is taken for a still
 * one.
 */
const REST_MS = 80;

/** Shown to the members of a house until they have seen it, or skipped it. */
export function AppTour() {
  const { width } = useWindowDimensions();
  const safe = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  const pager = useRef<ScrollView>(null);
  const [page, setPage] = useState(0);
  const { finishing, finish } = useFinish();
  // The demo's state is held here and handed to the page with the `add-expense` icon; the other
  // pages get no demo.
  const demo = useReceiptDemo();

  // Browsers don't tell when a scroll comes to rest: it does when nothing more is heard of it.
  const resting = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Every event cancels the timer of the one before, so only the last offset of a movement sets
  // the page. Rounding picks the nearest page: at a width of 400, an offset of 790 gives 1.975 and
  // so page 2, counted from 0.
  const followScroll = (offset: number) => {
    clearTimeout(resting.current);
    resting.current = setTimeout(() => setPage(Math.round(offset / width)), REST_MS);
  };
  // Clears whichever timer is pending when the tour closes, so that none sets the page afterwards.
  useEffect(() => () => clearTimeout(resting.current), []);

  // Next does not set the page itself. From page 1 at a width of 400 it scrolls to 800, and
  // `followScroll` reports page 2 when that settles; setting it here as well would move the dots
  // ahead of the picture.
  return (
    <View style={[styles.screen, { paddingTop: safe.top }]}>
      <View style={styles.top}>
        <Press
          label="Skip introduction"
          reach={12}
          pressedStyle={styles.pressed}
          onPress={() => void finish()}
        >
          <Text variant="bodyMedium" color={colors.textMuted}>
            Skip
          </Text>
        </Press>
      </View>
      <PendingInviteBanner style={styles.banner} />
      <ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        bounces={false}
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => followScroll(nativeEvent.contentOffset.x)}
        style={styles.pager}
      >
        {TOUR_PAGES.map((content, index) => (
          <Page key={content.title} content={content} number={index + 1} width={width} shown={index === page}>
            {content.icon === 'add-expense' && <ReceiptDemo {...demo} />}
          </Page>
        ))}
      </ScrollView>
      <View onLayout={toastsAbove} style={[styles.bottom, { paddingBottom: space[4] + safe.bottom }]}>
        <View aria-live="polite">
          {/* Browsers read out what is new, not a new label. */}
          <View
            key={page}
            style={styles.dots}
            role="img"
            aria-label={`Page ${page + 1} of ${TOUR_PAGES.length}. ${TOUR_PAGES[page]!.title}`}
          >
            {TOUR_PAGES.map(({ title }, index) => (
              <View key={title} style={[styles.dot, index === page && styles.currentDot]} />
            ))}
          </View>
        </View>
        <Button
          title={page === LAST ? 'Start using Hovi' : 'Next'}
          loading={finishing}
          onPress={() =>
            page === LAST ? void finish() : pager.current?.scrollTo({ x: (page + 1) * width, animated: true })
          }
        />
      </View>
    </View>
  );
}

/**
 * Ends the tour once, however often it is asked to. Signed-out visitors skip the account update
 * and go on to sign in.
 */
function useFinish() {
  const { session, patchProfile, refreshHouse } = useSession();
  const router = useRouter();
  const [finishing, setFinishing] = useState(false);
  // A ref beside the state, because it changes at once: a second tap before the next render would
  // still see `finishing` as false.
  const running = useRef(false);

  const finish = async (): Promise<void> => {
    if (running.current) return;
    running.current = true;
    setFinishing(true);
    await markPreAuthTourSeen();
    if (session) {
      try {
        // The account is updated before the local profile is patched and before leaving, so a
        // failure keeps the user on the tour with nothing patched.
        await updateProfile(session.user.id, { onboarding_seen: true });
      } catch (error) {
        // Has to be released before a retry, which calls `finish` again and would otherwise return
        // at its first check.
        running.current = false;
        setFinishing(false);
        showProblem({
          title: 'Couldn’t finish setting up',
          error,
          ghost: 'tiles',
          retry: () => void finish(),
        });
        return;
      }
      // Also when the reload fails, the gate must not send the user back here.
      patchProfile({ onboarding_seen: true });
      await refreshHouse();
    }
    // Replaces the tour instead of pushing on top of it, so going back does not lead into it
    // again. `running` stays true from here on, which ignores taps while the route changes.
    router.replace(session ? '/' : '/sign-in');
  };
  return { finishing, finish };
}

function Page({
  content,
  number,
  width,
  shown,
  children,
}: {
  content: TourPage;
  /**
   * Counted from 1 for the reader, while the pager's own index starts at 0.
   */
  number: number;
  /**
   * Must be the same width that the pager divides and multiplies by, or offsets would no longer
   * match pages.
   */
  width: number;
  /** Pages beside the current one are neither read out nor reached by keyboard. */
  shown: boolean;
  children: ReactNode;
}) {
  const { eyebrow, title, body, icon, tint, tintInk, detail } = content;
  // The inner scroll view runs vertically, for text taller than the window, and its `tabIndex`
  // lets the keyboard reach it to scroll.
  return (
    // Browsers put each page into a box of its own, which it has to fill to scroll.
    <View style={{ width, flexGrow: 1, flexShrink: 1 }}>
      <PageContents active={shown}>
        <ScrollView tabIndex={0} contentContainerStyle={styles.page}>
          <View style={[styles.panel, { backgroundColor: tint }]}>
            <View style={styles.halo} />
            <View style={styles.disc}>
              <HoviIcon name={icon} size={48} active />
            </View>
            <Text variant="micro" color={alpha(tintInk, 0.65)} style={styles.counter}>
              {`${twoDigits(number)} / ${twoDigits(TOUR_PAGES.length)}`}
            </Text>
          </View>
          <View style={styles.words}>
            <Text variant="micro" color={colors.accentInk}>
              {eyebrow}
            </Text>
            <Text variant="title1" role="heading">
              {title}
            </Text>
            <Text color={colors.textMuted}>{body}</Text>
          </View>
          {children}
          <View style={styles.detail}>
            <Icon name="information-circle-outline" size={16} color={colors.textFaint} />
            <Text variant="caption" color={colors.textFaint} style={styles.detailText}>
              {detail}
            </Text>
          </View>
        </ScrollView>
      </PageContents>
    </View>
  );
}

/**
 * The halo and the disc are circles because each radius is half the side: 90 of 180 and 47 of 94.
 * The halo is taken out of the flow, so the panel centres both on the same point and the disc,
 * drawn later, lies on top. The current dot differs in width as well as colour, 24 against 8.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  top: { alignItems: 'flex-end', paddingHorizontal: PAGE_PAD, paddingVertical: space[3] },
  pressed: { opacity: 0.5 },
  banner: { marginHorizontal: PAGE_PAD, marginBottom: space[3] },
  pager: { flex: 1 },
  page: { paddingHorizontal: PAGE_PAD, paddingBottom: space[5], gap: space[5] },
  panel: {
    height: 224,
    borderRadius: radius.lg,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  halo: {
    position: 'absolute',
    width: 180,
    height: 180,
    borderRadius: 90,
    backgroundColor: alpha(colors.onInk, 0.18),
  },
  disc: {
    width: 94,
    height: 94,
    borderRadius: 47,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.card,
  },
  counter: { position: 'absolute', right: space[4], bottom: space[3] },
  words: { gap: space[2] },
  detail: { flexDirection: 'row', alignItems: 'center', gap: space[2] },
  detailText: { flex: 1 },
  bottom: {
    gap: space[4],
    paddingHorizontal: PAGE_PAD,
    paddingTop: space[4],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.hairline,
  },
  dots: { flexDirection: 'row', justifyContent: 'center', gap: space[2] },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: colors.border },
  currentDot: { width: 24, backgroundColor: colors.accent },
});
