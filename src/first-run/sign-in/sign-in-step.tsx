/*
 * Builds a scrolling sign-in page: a photo panel with a profile card on it, and below it the
 * words, the provider buttons and the terms. The measured heights of the page and of the lower
 * part settle how tall the panel is. `reached` turns true when the pager first shows the page, and
 * sets off the entrances and the card's shimmer. A press goes through `useProviderSignIn`, and
 * `settingUp` puts a waiting note in place of the buttons.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useState } from 'react';
import {
  ActivityIndicator,
  type LayoutChangeEvent,
  ScrollView,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { space } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { SpokenImage } from '@/ui/photos/spoken-image';
import { Enter, PhotoBack, TopShade } from '../setup-chrome';
import { EDGE, INK, MUTED, NAVY, SUNK, T, WHITE } from '../story-kit';
import { appleSignInOffered } from './apple';
import { useKenBurns } from './drift';
import { ProfileCardSkeleton } from './profile-card-skeleton';
import { AppleLogo, GoogleG } from './provider-marks';
import { TermsLine } from './terms-line';
import { useProviderSignIn } from './use-provider-sign-in';

const photo = require('../../../assets/onboarding/food-table.jpg');

/**
 * Bounds of the panel's height. On a page of 800 a lower part of 450 leaves the panel 350. A lower
 * part of 600 would leave 200, so the panel keeps 232 and the page scrolls by 32.
 */
const PANEL = { min: 232, max: 432 };
/**
 * With `GAP` it also sets the least height of the waiting note: 2 × 56 + 10 = 122, the room of two
 * buttons.
 */
const BUTTON = 56;
const GAP = 10;

type Words = { title: string; body: string };

const BACK_AGAIN: Words = { title: 'Welcome back.', body: 'Pick up where your house left off.' };
const NEW_ACCOUNT: Words = {
  title: 'But first, let’s make your account in Hovi.',
  body: 'Your name and photo come from your account, so there’s barely anything to type.',
};

type SignInStepProps = {
  /** The pager shows this page. */
  active: boolean;
  /** Somebody with an account, whatever the other words say. */
  returning?: boolean;
  /** Somebody has signed in and waits to be led on. */
  settingUp?: boolean;
  onBack?: () => void;
  /** In place of signing in. */
  onPretend?: () => void;
  /**
   * Stands above the buttons and stays there while `settingUp` is true.
   */
  banner?: ReactNode;
  /** In place of the photo. */
  backdrop?: ReactNode;
  /** In place of the empty profile card. */
  card?: ReactNode;
  /**
   * Falls back to `NEW_ACCOUNT`, and is ignored while `returning` is true.
   */
  words?: Words;
};

/** Signing in as a page of the welcome flows. */
export function SignInStep({
  active,
  returning = false,
  settingUp = false,
  onBack,
  onPretend,
  banner,
  backdrop,
  card,
  words = NEW_ACCOUNT,
}: SignInStepProps) {
  const { bottom } = useSafeAreaInsets();
  // The page enters when it is first reached, and not again.
  const [reached, setReached] = useState(active);
  // Setting state during render is fine here because the condition is false on the next pass.
  // React renders again at once, before the children, so they never see an active page that isn't
  // reached.
  if (active && !reached) setReached(true);
  const { title, body } = returning ? BACK_AGAIN : words;
  const { page, below, panelHeight } = usePanelHeight();

  // The lower part is at least `page.height - PANEL.max` tall. On a page of 900 that is 468, which
  // with a panel of 432 fills the page, and `space-between` moves the buttons to the bottom. This
  // minimum must not depend on the panel's actual height, or the two measurements would chase each
  // other.
  return (
    <ScrollView
      onLayout={page.onLayout}
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      style={{ backgroundColor: WHITE }}
    >
      <View style={[styles.panel, { height: panelHeight }]}>
        {backdrop ?? <DriftingPhoto />}
        <TopShade />
        {onBack && <PhotoBack onPress={onBack} />}
        <Enter on={reached} delay={200} rise={8} style={styles.card}>
          {card ?? <ProfileCardSkeleton shimmer={reached} />}
        </Enter>
      </View>
      <View onLayout={below.onLayout} style={[styles.below, { minHeight: page.height - PANEL.max }]}>
        <Enter on={reached} delay={420} style={styles.words}>
          <T size={30} line={34} weight="700" track={-1.2} grows accessibilityRole="header">
            {title}
          </T>
          <T size={15} line={22} color={MUTED} grows>
            {body}
          </T>
        </Enter>
        <Enter on={reached} delay={600} style={[styles.actions, { marginBottom: Math.max(bottom, 20) }]}>
          {banner}
          {settingUp ? <SettingUp /> : <ProviderButtons onPretend={onPretend} />}
          <TermsLine color={MUTED} linkColor={INK} />
        </Enter>
      </View>
    </ScrollView>
  );
}

/** The photo takes what the words and buttons leave; with large letters the page scrolls. */
function usePanelHeight() {
  // The window's height stands in for the page until layout has run. The first guess for the lower
  // part assumes the tallest panel, so the first frame starts at `height - (height - 432)`, which
  // is 432.
  const { height } = useWindowDimensions();
  const page = useHeight(height);
  const below = useHeight(height - PANEL.max);
  const panelHeight = Math.max(PANEL.min, Math.min(PANEL.max, page.height - below.height));
  return { page, below, panelHeight };
}

/**
 * `expected` counts only for the first render, as the initial state. Afterwards the height changes
 * only when layout reports one, so `onLayout` has to be put on the view that is meant.
 */
function useHeight(expected: number) {
  const [height, setHeight] = useState(expected);
  return { height, onLayout: ({ nativeEvent }: LayoutChangeEvent) => setHeight(nativeEvent.layout.height) };
}

/**
 * Separate from the page so that the hook runs only when no `backdrop` is given.
 */
function DriftingPhoto() {
  // The gradient lies outside the moving view, so it stays put while the photo drifts beneath it.
  // It begins at 45 percent of the height and darkens the lower part, where the card stands.
  return (
    <>
      <Animated.View style={[StyleSheet.absoluteFill, useKenBurns()]}>
        <SpokenImage
          source={photo}
          label="Housemates sharing food around a table"
          fadeDuration={0}
          resizeMode="cover"
          style={styles.photo}
        />
      </Animated.View>
      <LinearGradient
        pointerEvents="none"
        colors={[alpha(NAVY, 0), alpha(NAVY, 0.45)]}
        locations={[0.45, 1]}
        style={StyleSheet.absoluteFill}
      />
    </>
  );
}

function SettingUp() {
  // The live region lets a screen reader announce the wait, since the buttons vanish without a
  // change of page.
  return (
    <View aria-live="polite" style={styles.settingUp}>
      <ActivityIndicator color={INK} />
      <T size={15} line={20} weight="600" grows>
        Setting you up…
      </T>
    </View>
  );
}

function ProviderButtons({ onPretend }: Pick<SignInStepProps, 'onPretend'>) {
  // Called once for both buttons, so that they share one sign-in state. `button(...)` is spread
  // last and supplies `busy`, `disabled` and `onPress`.
  const button = useProviderSignIn(onPretend);
  return (
    <View style={{ gap: GAP }}>
      {appleSignInOffered() && (
        <ProviderButton
          ink
          label="Continue with Apple"
          mark={<AppleLogo width={18} height={20} color={WHITE} />}
          {...button('apple')}
        />
      )}
      <ProviderButton label="Continue with Google" mark={<GoogleG size={20} />} {...button('google')} />
    </View>
  );
}

type ProviderButtonProps = {
  label: string;
  mark: ReactNode;
  /**
   * Turns the colours round: white words on a dark ground. The mark is coloured by the caller,
   * which is why Apple's logo is given `WHITE`.
   */
  ink?: boolean;
  busy: boolean;
  disabled: boolean;
  onPress: () => void;
};

/**
 * The half opacity is for a button that is disabled but not busy. The busy one stays at full
 * strength, so its spinner stands out.
 */
function ProviderButton({ label, mark, ink = false, busy, disabled, onPress }: ProviderButtonProps) {
  const color = ink ? WHITE : INK;
  return (
    <Press
      label={label}
      busy={busy}
      disabled={disabled}
      onPress={onPress}
      style={[styles.provider, ink ? styles.ink : styles.light, disabled && !busy && { opacity: 0.5 }]}
      pressedStyle={{ transform: [{ scale: 0.98 }] }}
    >
      {busy ? (
        <ActivityIndicator color={color} />
      ) : (
        <>
          {mark}
          <T size={16} line={21} weight="600" color={color} grows style={styles.label}>
            {label}
          </T>
        </>
      )}
    </Press>
  );
}

/**
 * The panel's `overflow` cuts the photo to the rounded corners; without it the enlarged, drifting
 * photo would spill past the panel's edges. The card is placed from the panel's bottom, so it
 * moves along when the panel's height changes.
 */
const styles = StyleSheet.create({
  panel: {
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
    backgroundColor: SUNK,
  },
  photo: { width: '100%', height: '100%' },
  card: { position: 'absolute', left: 32, right: 32, bottom: 56 },
  below: { justifyContent: 'space-between', gap: 16 },
  words: { marginTop: 24, marginHorizontal: 24, gap: 8 },
  actions: { marginHorizontal: 20, gap: GAP },
  settingUp: { minHeight: 2 * BUTTON + GAP, alignItems: 'center', justifyContent: 'center', gap: GAP },
  provider: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: GAP,
    minHeight: BUTTON,
    paddingVertical: space[1],
    paddingHorizontal: space[4],
    borderRadius: 999,
  },
  label: { flexShrink: 1, textAlign: 'center' },
  ink: { backgroundColor: INK },
  light: { backgroundColor: WHITE, borderWidth: 1, borderColor: EDGE },
});
