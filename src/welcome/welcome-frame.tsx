import { type ReactNode, useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { usePageOffset } from '@/first-run/pager';
import { TopShade } from '@/first-run/setup-chrome';
import { Cta, DINNER_PHOTO, EDGE, GOLD_INK, INK, MUTED, SUNK, T, WHITE } from '@/first-run/story-kit';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { SpokenImage } from '@/ui/photos/spoken-image';
import { useToastsAbove } from '@/ui/toasts';
import { DemoCards } from './demo-cards';
import { NameInHindi } from './name-in-hindi';
import { INSET, PITCH, welcomeLayout } from './welcome-layout';

const REVEAL_MS = 600;
const PARALLAX = 0.4;

type WelcomeFrameProps = {
  /** The pager shows this page. */
  active: boolean;
  onSeeHow: () => void;
  onInviteCode: () => void;
  /** Without it there is no "Log in". */
  onSignIn?: () => void;
};

/** The first page that anybody sees. Stands in an `OnboardingPager`. */
export function WelcomeFrame({ active, onSeeHow, onInviteCode, onSignIn }: WelcomeFrameProps) {
  const insets = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  const [page, setPage] = useState({ width: 0, height: 0 });
  const [pitchHeight, setPitchHeight] = useState(PITCH.minHeight);
  const [ready, setReady] = useState(false);
  const measured = page.width > 0;

  // A slow photo holds the page back for a moment only.
  useEffect(() => {
    if (!measured) return;
    const timer = setTimeout(() => setReady(true), REVEAL_MS);
    return () => clearTimeout(timer);
  }, [measured]);

  const layout = welcomeLayout(page, insets.bottom, pitchHeight);
  return (
    <View
      onLayout={({ nativeEvent: { layout: size } }) => {
        if (size.width !== page.width || size.height !== page.height) setPage(size);
      }}
      style={{ flex: 1, overflow: 'hidden', backgroundColor: WHITE }}
    >
      {measured && (
        // Scrolls only where large letters leave no room for the buttons.
        <ScrollView
          pointerEvents={ready ? 'auto' : 'none'}
          alwaysBounceVertical={false}
          showsVerticalScrollIndicator={false}
          style={{ opacity: ready ? 1 : 0 }}
          contentContainerStyle={{ flexGrow: 1 }}
        >
          <Hero height={layout.photoHeight + INSET} onSettled={() => setReady(true)}>
            <View style={[styles.stage, { width: layout.photoWidth }]}>
              {/* Made anew whenever the page comes or goes, so that the cards play from their start. */}
              <DemoCards key={String(active)} scale={layout.scale} playing={active && ready} />
            </View>
          </Hero>
          <View
            onLayout={({ nativeEvent }) => setPitchHeight(nativeEvent.layout.height)}
            style={styles.pitch}
          >
            <Pitch />
          </View>
          <View style={{ flexGrow: 1, minHeight: 12 }} />
          <View onLayout={toastsAbove} style={[styles.actions, { paddingBottom: layout.bottom }]}>
            <Cta label="See how it works" onPress={onSeeHow} />
            <View style={styles.row}>
              <SideButton label="Use invite code" icon="ticket-outline" onPress={onInviteCode} />
              {onSignIn && <SideButton label="Log in" icon="person-outline" onPress={onSignIn} />}
            </View>
          </View>
        </ScrollView>
      )}
    </View>
  );
}

type HeroProps = {
  height: number;
  /** The photo has loaded, or never will. */
  onSettled: () => void;
  children: ReactNode;
};

/** The photo trails the page under a swipe. */
function Hero({ height, onSettled, children }: HeroProps) {
  const { offset, width } = usePageOffset();
  const trail = useAnimatedStyle(() => ({ transform: [{ translateX: -offset.value * width * PARALLAX }] }));
  return (
    <Animated.View style={[styles.hero, { height }, trail]}>
      <SpokenImage
        source={DINNER_PHOTO}
        label="Friends sharing dinner around a table"
        fadeDuration={0}
        resizeMode="cover"
        onLoad={onSettled}
        onError={onSettled}
        style={styles.photo}
      />
      <TopShade />
      {children}
    </Animated.View>
  );
}

function Pitch() {
  return (
    <>
      <View accessible role="img" aria-label="Hovi, one home, one tally" style={styles.eyebrow}>
        <NameInHindi size={13} color={GOLD_INK} />
        <T
          aria-hidden
          size={11}
          line={14}
          weight="600"
          track={0.6}
          color={GOLD_INK}
          grows
          style={{ flexShrink: 1 }}
        >
          · ONE HOME, ONE TALLY
        </T>
      </View>
      <T size={34} line={38} weight="700" track={-1.4} grows accessibilityRole="header" style={styles.title}>
        Shared house money, sorted.
      </T>
      <T size={15} line={22} color={MUTED} grows style={{ marginTop: 12 }}>
        Split bills and log what you spend, all in one household.
      </T>
    </>
  );
}

function SideButton({ label, icon, onPress }: { label: string; icon: IconName; onPress: () => void }) {
  return (
    <Press label={label} onPress={onPress} style={styles.side} pressedStyle={{ opacity: 0.6 }}>
      <Icon name={icon} size={18} color={INK} />
      <T size={15} line={20} weight="600" track={-0.2} grows style={{ flexShrink: 1 }}>
        {label}
      </T>
    </Press>
  );
}

const styles = StyleSheet.create({
  hero: {
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
    backgroundColor: SUNK,
  },
  photo: { position: 'absolute', width: '100%', height: '100%' },
  stage: { position: 'absolute', left: INSET, top: INSET, alignItems: 'center' },
  pitch: { marginTop: PITCH.top, minHeight: PITCH.minHeight, paddingHorizontal: 24 },
  eyebrow: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  title: { marginTop: 10 },
  actions: { paddingHorizontal: 20, gap: 10 },
  row: { flexDirection: 'row', gap: 10 },
  side: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    // Tight enough for the longer label on a narrow phone.
    gap: 6,
    minHeight: 48,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderColor: EDGE,
    borderRadius: 999,
    backgroundColor: WHITE,
  },
});
