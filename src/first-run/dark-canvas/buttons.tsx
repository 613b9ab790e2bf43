/*
 * Draws the buttons of the dark screens. The filled and the glass button each hand ink, look and
 * pressed look to one shared body, which deals with loading and disabled. The quiet link goes its
 * own way, as bare text without a loading state.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { control, iconSize, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { BUTTON_INK, CANVAS_RADIUS, GLASS_EDGE_STRONG, INK, INK_SOFT, SMOKE } from './tokens';

type ButtonProps = {
  title: string;
  onPress: () => void;
  loading?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

export const PrimaryButton = (props: ButtonProps) => (
  <CanvasButton {...props} ink={BUTTON_INK} look={styles.primary} pressed={styles.primaryPressed}>
    <Text variant="bodyStrong" color={BUTTON_INK} numberOfLines={1}>
      {props.title}
    </Text>
  </CanvasButton>
);

/**
 * The icon is taken out of the props and passed as a child, so it gives way to the spinner
 * together with the title.
 */
export const GlassButton = ({ icon, ...props }: ButtonProps & { icon?: IconName }) => (
  <CanvasButton {...props} ink={INK} look={styles.glass} pressed={{ opacity: 0.8 }}>
    {icon && <Icon name={icon} size={iconSize.md} color={INK} />}
    <Text variant="bodyStrong" color={INK}>
      {props.title}
    </Text>
  </CanvasButton>
);

/**
 * What each variant adds for the shared body. The ink colours only the spinner; the children bring
 * their own colour.
 */
type CanvasButtonProps = ButtonProps & {
  ink: string;
  look: ViewStyle;
  pressed: ViewStyle;
  children: ReactNode;
};

function CanvasButton({
  title,
  onPress,
  loading = false,
  disabled = false,
  style,
  ink,
  look,
  pressed,
  children,
}: CanvasButtonProps) {
  // Loading blocks presses just as disabled does, but only disabled fades the button. The title
  // stays the label while the spinner replaces the visible text. The caller's style comes last, so
  // it wins over the look and the fade.
  return (
    <Press
      label={title}
      busy={loading}
      disabled={disabled || loading}
      onPress={onPress}
      style={[styles.button, look, disabled && { opacity: 0.45 }, style]}
      pressedStyle={pressed}
    >
      {loading ? <ActivityIndicator color={ink} /> : children}
    </Press>
  );
}

/** A way on that doesn't press itself forward. */
export const QuietLink = ({
  title,
  onPress,
  disabled = false,
}: Pick<ButtonProps, 'title' | 'onPress' | 'disabled'>) => (
  <Press
    label={title}
    reach={6}
    disabled={disabled}
    onPress={onPress}
    style={[styles.quiet, disabled && { opacity: 0.4 }]}
    pressedStyle={{ opacity: 0.5 }}
  >
    <Text variant="bodyStrong" color={INK_SOFT}>
      {title}
    </Text>
  </Press>
);

const styles = StyleSheet.create({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[2],
    height: control.button,
    borderRadius: CANVAS_RADIUS,
  },
  primary: { backgroundColor: INK },
  primaryPressed: { opacity: 0.85, transform: [{ scale: 0.985 }] },
  glass: { backgroundColor: SMOKE, borderWidth: 1, borderColor: GLASS_EDGE_STRONG },
  quiet: { minHeight: control.target, alignItems: 'center', justifyContent: 'center' },
});
