/*
 * Draws the see-through card, the text field and the switch of the dark screens. The field keeps
 * nothing but its focus, which colours its edge; text and error state belong to the caller. The
 * switch holds no choice of its own either: its row reports the opposite of the value it was
 * given, and the knob moves once the caller passes the new value back in.
 */
import { type ReactNode, type Ref, useEffect, useState } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { hapticToggle } from '@/platform/haptics';
import { colors, control, fonts, iconSize, MAX_FONT_SCALE, space, Text } from '@/ui';
import { reduceMotion, spring } from '@/ui/base/motion';
import { scaledText } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import {
  CANVAS_RADIUS,
  CARD_RADIUS,
  EMPTY_TRACK,
  GLASS,
  GLASS_EDGE,
  GLASS_RAISED,
  INK,
  INK_FAINT,
  INK_QUIET,
  MARIGOLD,
  NEGATIVE_ON_DARK,
} from './tokens';

type GlassCardProps = { raised?: boolean; style?: StyleProp<ViewStyle>; children: ReactNode };

/**
 * The caller's style comes last and can override even the raised background.
 */
export const GlassCard = ({ raised = false, style, children }: GlassCardProps) => (
  <View style={[styles.card, raised && { backgroundColor: GLASS_RAISED }, style]}>{children}</View>
);

/**
 * A style is left out of the accepted props because the field sets its own; the size of the text
 * is chosen with big.
 */
type GlassFieldProps = Omit<TextInputProps, 'style'> & {
  label: string;
  /** Fixed text before the user's. */
  prefix?: string;
  /** Only colours the edge; the message stands below, where the caller puts it. */
  error?: boolean;
  leading?: IconName;
  trailing?: ReactNode;
  inputRef?: Ref<TextInput>;
  big?: boolean;
};

export function GlassField({
  label,
  prefix,
  error = false,
  leading,
  trailing,
  inputRef,
  big = false,
  onFocus,
  onBlur,
  ...props
}: GlassFieldProps) {
  const [focused, setFocused] = useState(false);
  // An error outranks focus, so a field keeps its error colour while the user is correcting it.
  const edge = error ? NEGATIVE_ON_DARK : focused ? MARIGOLD : GLASS_EDGE;
  // The visible label is hidden from screen readers because the input carries the same words,
  // which would otherwise be read twice. The caller's props are spread after the defaults and
  // before the handlers and the style: colours or keyboard look can be changed from outside, the
  // focus handling can't.
  return (
    <View>
      <View aria-hidden style={{ marginBottom: space[2] }}>
        <Text variant="micro" color={INK_QUIET}>
          {label}
        </Text>
      </View>
      <View
        style={[
          styles.field,
          { borderColor: edge },
          big && { minHeight: 60 },
          Boolean(trailing) && { paddingRight: space[1] },
        ]}
      >
        {leading && (
          <View style={{ marginRight: space[2] }}>
            <Icon name={leading} size={iconSize.md} color={INK_QUIET} />
          </View>
        )}
        {prefix && (
          <Text variant="title2" color={INK_FAINT} style={{ marginRight: 2 }}>
            {prefix}
          </Text>
        )}
        <TextInput
          ref={inputRef}
          aria-label={label}
          placeholderTextColor={INK_FAINT}
          cursorColor={MARIGOLD}
          selectionColor={MARIGOLD}
          keyboardAppearance="dark"
          maxFontSizeMultiplier={MAX_FONT_SCALE}
          {...props}
          onFocus={(event) => {
            // The caller's handler was taken out of the props and is called from here. Left in the
            // spread, it would be overwritten and never run.
            setFocused(true);
            onFocus?.(event);
          }}
          onBlur={(event) => {
            setFocused(false);
            onBlur?.(event);
          }}
          style={[styles.input, scaledText(big ? styles.big : styles.regular, MAX_FONT_SCALE)]}
        />
        {trailing}
      </View>
    </View>
  );
}

type GlassSwitchProps = {
  value: boolean;
  /** It lies on a light page, where an empty track is seen by its edge. */
  onLight?: boolean;
};

/** Only shows the value; its row is what can be pressed. */
export function GlassSwitch({ value, onLight = false }: GlassSwitchProps) {
  const [off, edge] = onLight ? [colors.borderStrong, colors.textFaint] : [EMPTY_TRACK, 'transparent'];
  // Starts at the value it is first shown with, so a switch that is already on doesn't slide into
  // place; only a later change moves the knob.
  const place = useSharedValue(value ? 1 : 0);
  useEffect(() => {
    const end = value ? 1 : 0;
    // With reduced motion the knob jumps to its end instead of springing there.
    place.value = reduceMotion() ? end : withSpring(end, spring);
  }, [value, place]);
  // The colours don't fade along with the knob: they flip at once when it passes the middle.
  const track = useAnimatedStyle(() =>
    place.value > 0.5
      ? { backgroundColor: MARIGOLD, borderColor: MARIGOLD }
      : { backgroundColor: off, borderColor: edge },
  );
  // The track is 44 wide and its two borders leave 42 inside. The 22 wide knob goes from 1 to 19,
  // and 19 + 22 = 41 leaves the same gap of 1 on the right as on the left.
  const knob = useAnimatedStyle(() => ({ transform: [{ translateX: 1 + 18 * place.value }] }));
  return (
    <Animated.View pointerEvents="none" style={[styles.track, track]}>
      <Animated.View style={[styles.knob, knob]} />
    </Animated.View>
  );
}

type GlassSwitchRowProps = {
  title: string;
  note?: string;
  value: boolean;
  onChange: (value: boolean) => void;
  /** Without a line above it. */
  first?: boolean;
};

/**
 * The whole row acts as the switch, and the note is passed on as its hint. The callback gets the
 * value wanted, not the one shown; a caller that ignores it leaves the switch as it was.
 */
export const GlassSwitchRow = ({ title, note, value, onChange, first = false }: GlassSwitchRowProps) => (
  <Press
    role="switch"
    label={title}
    accessibilityHint={note}
    selected={value}
    onPress={() => {
      hapticToggle();
      onChange(!value);
    }}
    style={[styles.row, !first && styles.line]}
    pressedStyle={{ opacity: 0.8 }}
  >
    <View style={{ flex: 1 }}>
      <Text variant="bodyStrong" color={INK}>
        {title}
      </Text>
      {note && (
        <Text variant="caption" color={INK_QUIET}>
          {note}
        </Text>
      )}
    </View>
    <GlassSwitch value={value} />
  </Press>
);

const styles = StyleSheet.create({
  card: {
    padding: space[4],
    borderWidth: 1,
    borderColor: GLASS_EDGE,
    borderRadius: CARD_RADIUS,
    backgroundColor: GLASS,
  },
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: control.input,
    paddingHorizontal: space[4],
    borderWidth: 1.5,
    borderRadius: CANVAS_RADIUS,
    backgroundColor: 'rgba(255,255,255,0.10)',
  },
  input: { flex: 1, minWidth: 0, paddingVertical: space[3], color: INK },
  regular: { fontFamily: fonts.medium, fontWeight: '500', fontSize: 17, lineHeight: 22 },
  big: {
    fontFamily: fonts.semibold,
    fontWeight: '600',
    fontSize: 22,
    lineHeight: 28,
    letterSpacing: -0.4,
  },
  track: { width: 44, height: 26, borderWidth: 1, borderRadius: 13, justifyContent: 'center' },
  knob: { width: 22, height: 22, borderRadius: 11, backgroundColor: INK },
  row: { flexDirection: 'row', alignItems: 'center', gap: space[3], paddingVertical: space[3] },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: GLASS_EDGE },
});
