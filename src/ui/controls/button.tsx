/*
 * Draws a push button on top of `Press`. The variant, and whether the button stands on a dark
 * band, pick one colour scheme, and that scheme colours the resting look, the icon, title and
 * spinner, and through `pressedLook` the pressed state. While loading, the content stays laid out
 * but transparent beneath the spinner, so the button keeps its size.
 */
import {
  ActivityIndicator,
  type GestureResponderEvent,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { alpha, blend } from '../base/palette';
import { colors, control, iconSize, radius, space } from '../base/tokens';
import { Icon, type IconName } from '../icons/icon';
import { Text } from '../text/text';
import { Press } from './press';

export type ButtonVariant = 'primary' | 'secondary' | 'accent' | 'ghost' | 'danger';

type ButtonProps = {
  /** The label; it is spoken too, even where only the icon shows. */
  title: string;
  /** Said in place of the title, and beginning with it, where several buttons bear the same. */
  spoken?: string;
  onPress?: (event: GestureResponderEvent) => void;
  variant?: ButtonVariant;
  small?: boolean;
  /** Fully rounded ends. */
  pill?: boolean;
  disabled?: boolean;
  /** A spinner in place of the content, while nothing can be pressed. */
  loading?: boolean;
  /** On one of the app's dark bands. */
  onDeep?: boolean;
  icon?: IconName;
  /**
   * Takes effect together with `icon`; without one the title still shows.
   */
  iconOnly?: boolean;
  /**
   * Swaps the fill for the sunk colour, while edge and ink stay those of the variant.
   */
  selected?: boolean;
  /** With a pill, a smaller icon closer to the title. */
  iconSmall?: boolean;
  /**
   * Comes after the button's own styles, so it wins over them.
   */
  style?: StyleProp<ViewStyle>;
};

/**
 * `ink` colours title, icon and spinner. Where `pressed` is left out, `pressedLook` works the
 * pressed fill out from `fill`.
 */
type Scheme = { fill: string; edge: string; ink: string; pressed?: string };

const SCHEMES: Record<ButtonVariant, Scheme> = {
  primary: { fill: colors.text, edge: colors.text, ink: colors.onInk },
  secondary: { fill: colors.card, edge: colors.border, ink: colors.text },
  accent: { fill: colors.accent, edge: colors.accent, ink: colors.onAccent },
  ghost: { fill: 'transparent', edge: 'transparent', ink: colors.text },
  danger: { fill: colors.negative, edge: colors.negative, ink: colors.onInk },
};

/**
 * A variant that is missing here looks the same on a dark band as elsewhere.
 */
const DEEP_SCHEMES: Partial<Record<ButtonVariant, Scheme>> = {
  primary: { fill: colors.onInk, edge: colors.onInk, ink: colors.text },
  secondary: {
    fill: alpha(colors.onInk, 0.12),
    edge: 'transparent',
    ink: colors.onInk,
    pressed: alpha(colors.onInk, 0.2),
  },
};

/** The app's push button. */
export function Button({
  title,
  spoken = title,
  onPress,
  variant = 'primary',
  small = false,
  pill = false,
  disabled = false,
  loading = false,
  onDeep = false,
  icon,
  iconOnly = false,
  selected,
  iconSmall = false,
  style,
}: ButtonProps) {
  // With `onDeep`, `ghost` finds nothing in `DEEP_SCHEMES` and takes its entry from `SCHEMES`;
  // `primary` finds its inverted one. The last fallback catches a variant that the types would not
  // let through.
  const scheme = (onDeep && DEEP_SCHEMES[variant]) || SCHEMES[variant] || SCHEMES.primary;
  // `pill` goes before `small`: with both set the height is `control.pill`.
  const height = pill ? control.pill : small ? control.buttonSm : control.button;
  // An icon alone makes the button as wide as its least height and drops the side padding, which
  // gives a square, or a circle with `pill`.
  const alone = iconOnly && icon !== undefined;
  const compact = iconSmall && pill;
  // Loading blocks presses and dims the button just as `disabled` does; `busy` alone tells the two
  // apart for `Press`.
  const inactive = disabled || loading;

  return (
    <Press
      label={spoken}
      onPress={onPress}
      disabled={inactive}
      busy={loading}
      selected={selected}
      style={[
        {
          minHeight: height,
          width: alone ? height : undefined,
          // Long words wrap inside it.
          maxWidth: '100%',
          paddingHorizontal: alone ? 0 : space[6],
          borderRadius: pill ? radius.full : radius.sm,
          borderWidth: 1,
          borderColor: scheme.edge,
          backgroundColor: selected ? colors.sunk : scheme.fill,
          opacity: inactive ? 0.4 : 1,
          alignItems: 'center',
          justifyContent: 'center',
        },
        style,
      ]}
      pressedStyle={pressedLook(scheme)}
    >
      <View
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          justifyContent: 'center',
          gap: compact ? space[1] : space[2],
          opacity: loading ? 0 : 1,
        }}
      >
        {icon && <Icon name={icon} size={compact ? iconSize.sm : iconSize.md} color={scheme.ink} />}
        {!alone && (
          <Text variant="bodyStrong" color={scheme.ink} style={{ flexShrink: 1, textAlign: 'center' }}>
            {title}
          </Text>
        )}
      </View>
      {loading && (
        <View
          aria-hidden
          style={{ position: 'absolute', inset: 0, alignItems: 'center', justifyContent: 'center' }}
        >
          <ActivityIndicator color={scheme.ink} />
        </View>
      )}
    </Press>
  );
}

function pressedLook({ fill, edge, pressed }: Scheme): ViewStyle {
  // Only the word itself counts as clear. The translucent fill of the deep `secondary` does not,
  // but that scheme brings its own `pressed`.
  const clear = fill === 'transparent';
  // The scheme's own pressed fill comes first. A clear button has no colour to darken, so it gets
  // the sunk one.
  const pressedFill = pressed ?? (clear ? colors.sunk : blend(fill, colors.shadow, 0.08));
  // The border takes the pressed fill too, or the resting edge would stay visible as a ring around
  // it.
  return {
    backgroundColor: pressedFill,
    borderColor: clear ? edge : pressedFill,
    transform: [{ scale: 0.98 }],
  };
}
