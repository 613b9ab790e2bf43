/*
 * Draws a sign-in page in light letters, without a ground of its own: mark, title and body, then a
 * banner, the provider buttons and the terms. Spare height gathers above the mark, so words and
 * buttons keep to the bottom. `useProviderSignIn` gives each button its `busy`, `disabled` and
 * `onPress`. Once `settingUp` is true a waiting note replaces the buttons, so no further sign-in
 * can start from here.
 */
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, Image, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { colors, control, space, Text } from '@/ui';
import { duration, reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { appleSignInOffered } from './apple';
import { AppleLogo, GoogleG } from './provider-marks';
import { TermsLine } from './terms-line';
import { useProviderSignIn } from './use-provider-sign-in';

const mark = require('../../../assets/icon.png');

/**
 * `order` counts from the top: 0 is the mark, 1 the title, 2 the body. A `Line` that animates can
 * work out its delay from it.
 */
type LineProps = { order: 0 | 1 | 2; children: ReactNode };

type ReturningSignInProps = {
  onBack?: () => void;
  /** Drawn between the words and the buttons. */
  banner?: ReactNode;
  /** Somebody has signed in and waits to be led on. */
  settingUp?: boolean;
  title?: string;
  body?: string;
  /** Drawn around the mark, the title and the body, for instance to let them enter one by one. */
  Line?: (props: LineProps) => ReactNode;
  /** In place of signing in. */
  onPretend?: () => void;
};

/** The way back in for somebody with an account, on the dark photo. */
export function ReturningSignIn({
  onBack,
  banner,
  settingUp = false,
  title = 'Welcome back.',
  body = 'Pick up where your house left off.',
  Line = Still,
  onPretend,
}: ReturningSignInProps) {
  // `flexGrow` lets the page fill a taller parent and still become longer than it when the letters
  // are large. The spacer then shrinks no further than `space[6]`.
  return (
    <View style={{ flexGrow: 1 }}>
      {onBack && <BackRow onBack={onBack} />}
      <View style={{ flexGrow: 1, minHeight: space[6] }} />
      <View style={styles.header}>
        <Line order={0}>
          <Image source={mark} accessibilityLabel="Hovi" style={styles.mark} />
        </Line>
        <Line order={1}>
          <Text variant="display" color={colors.onInk} accessibilityRole="header">
            {title}
          </Text>
        </Line>
        <Line order={2}>
          <Text color="rgba(255,255,255,0.82)">{body}</Text>
        </Line>
      </View>
      {banner}
      {settingUp ? <SettingUp /> : <ProviderButtons onPretend={onPretend} />}
      <View style={{ marginTop: space[4] }}>
        <TermsLine color="rgba(255,255,255,0.7)" linkColor={colors.onInk} />
      </View>
    </View>
  );
}

/**
 * The default `Line` adds nothing around its children. It is defined outside the component to stay
 * the same function between renders; a `Line` created during render would be a new component type
 * each time, and React would mount the mark and the words afresh. The same goes for one passed in
 * by a caller.
 */
const Still = ({ children }: LineProps) => children;

function BackRow({ onBack }: { onBack: () => void }) {
  return (
    <View style={styles.backRow}>
      <Press label="Back" onPress={onBack} style={styles.back} pressedStyle={{ opacity: 0.5 }}>
        <Icon name="chevron-back" size={22} color={colors.onInk} />
      </Press>
      <View aria-hidden style={styles.backLine} />
    </View>
  );
}

function SettingUp() {
  // Decided once, when the note mounts, so later renders keep the same animation object. With
  // reduced motion the note simply appears.
  const [entering] = useState(() => (reduceMotion() ? undefined : FadeIn.duration(duration.fast)));
  return (
    <Animated.View entering={entering} aria-live="polite" style={styles.settingUp}>
      <ActivityIndicator color={colors.onInk} />
      <Text variant="bodyStrong" color={colors.onInk}>
        Setting you up…
      </Text>
    </Animated.View>
  );
}

function ProviderButtons({ onPretend }: Pick<ReturningSignInProps, 'onPretend'>) {
  // One call serves both buttons, so they draw on the same sign-in state. The hook lives in this
  // component and not in the page, so its state goes when the waiting note takes over. While
  // `appleSignInOffered` returns false, only Google's button is drawn.
  const button = useProviderSignIn(onPretend);
  return (
    <View style={{ gap: space[3] }}>
      {appleSignInOffered() && (
        <ProviderButton light label="Continue with Apple" mark={<AppleLogo />} {...button('apple')} />
      )}
      <ProviderButton label="Continue with Google" mark={<GoogleG />} {...button('google')} />
    </View>
  );
}

type ProviderButtonProps = {
  label: string;
  mark: ReactNode;
  light?: boolean;
  /**
   * Puts a spinner in place of the mark and the words; `Press` still receives the label.
   */
  busy: boolean;
  disabled: boolean;
  onPress: () => void;
};

/**
 * A button can be busy and disabled at once. It then keeps its full strength and shows the
 * spinner; only one that is disabled without being busy fades to half.
 */
function ProviderButton({ label, mark, light = false, busy, disabled, onPress }: ProviderButtonProps) {
  // Colours the words and the spinner, but not the mark, which the caller has to match to the
  // button's ground.
  const ink = light ? '#000000' : colors.onInk;
  return (
    <Press
      label={label}
      busy={busy}
      disabled={disabled}
      onPress={onPress}
      style={[styles.provider, light ? styles.light : styles.dark, disabled && !busy && { opacity: 0.5 }]}
      pressedStyle={{ opacity: 0.8 }}
    >
      {busy ? (
        <ActivityIndicator color={ink} />
      ) : (
        <>
          {mark}
          <Text variant="bodyStrong" color={ink} style={styles.label}>
            {label}
          </Text>
        </>
      )}
    </Press>
  );
}

/**
 * Buttons have a `minHeight` and a label that may shrink, so a long or enlarged label wraps and
 * the button grows with it. The waiting note reserves two button heights plus 12, whether or not
 * Apple's button is offered.
 */
const styles = StyleSheet.create({
  header: { alignItems: 'flex-start', gap: space[3], marginBottom: space[6] },
  mark: {
    width: 64,
    height: 64,
    borderRadius: 32,
    marginBottom: space[1],
    boxShadow: '0 6px 20px rgba(0,0,0,0.35)',
  },
  backRow: { flexDirection: 'row', alignItems: 'center', height: control.target },
  back: { width: control.target, height: control.target, alignItems: 'center', justifyContent: 'center' },
  backLine: { flex: 1, height: 3, backgroundColor: colors.accent },
  settingUp: {
    minHeight: 2 * control.button + 12,
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[3],
  },
  provider: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[3],
    minHeight: control.button,
    paddingVertical: space[1],
    paddingHorizontal: space[4],
    borderRadius: 12,
  },
  label: { flexShrink: 1, textAlign: 'center' },
  light: { backgroundColor: '#FFFFFF' },
  dark: { backgroundColor: 'rgba(19,19,20,0.72)', borderWidth: 1, borderColor: 'rgba(255,255,255,0.35)' },
});
