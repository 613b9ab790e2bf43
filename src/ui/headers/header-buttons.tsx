/*
 * Draws the round icon buttons of page heads and headers on top of the shared Press control.
 * BackButton only fills in an icon, a label and a default action, then hands over to
 * HeaderIconButton, which draws the disc, its pressed colour and the optional dot. HeadButton
 * stands apart: its disc and its pressable box are one size, with an extra reach of 8, while
 * HeaderIconButton sets a smaller disc inside a larger box.
 */
import type { Href } from 'expo-router';
import { View } from 'react-native';
import { goBackOr } from '@/platform/go-back';
import { alpha } from '../base/palette';
import { colors, control, discRipple, iconSize, radius, rippleInk, rippleOnInk, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon, type IconName } from '../icons/icon';
import { HEADER_BUTTON, HEADER_DISC } from './header-metrics';

export type HeaderVariant = 'light' | 'dark';

type HeadButtonProps = { icon: IconName; label: string; onPress: () => void };

/** A bordered round button at the head of a page's content. */
export function HeadButton({ icon, label, onPress }: HeadButtonProps) {
  return (
    <Press
      label={label}
      onPress={onPress}
      reach={8}
      ripple={discRipple(control.buttonSm)}
      style={{
        width: control.buttonSm,
        height: control.buttonSm,
        borderRadius: radius.full,
        borderWidth: 1,
        borderColor: colors.border,
        backgroundColor: colors.card,
        alignItems: 'center',
        justifyContent: 'center',
      }}
      pressedStyle={{ backgroundColor: colors.sunk }}
    >
      <Icon name={icon} size={iconSize.md} color={colors.text} />
    </Press>
  );
}

type HeaderIconButtonProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  variant?: HeaderVariant;
  /**
   * Besides being passed to Press, this fades the whole button to 0.4.
   */
  disabled?: boolean;
  /** A mark that something new waits behind the button. */
  dot?: boolean;
};

/** A round icon button of a header. */
export function HeaderIconButton({
  icon,
  label,
  onPress,
  variant = 'light',
  disabled = false,
  dot = false,
}: HeaderIconButtonProps) {
  const dark = variant === 'dark';
  // The padding centres the disc in its box: a box of 48 around a disc of 36 would get 6 on each
  // side. The outer box has no background of its own, so the pressed colour has to go on the inner
  // disc, through the child function.
  return (
    <Press
      label={label}
      onPress={onPress}
      disabled={disabled}
      ripple={discRipple(HEADER_DISC, dark ? rippleOnInk : rippleInk)}
      style={{
        width: HEADER_BUTTON,
        height: HEADER_BUTTON,
        padding: (HEADER_BUTTON - HEADER_DISC) / 2,
        borderRadius: radius.full,
        opacity: disabled ? 0.4 : 1,
      }}
    >
      {(pressed) => (
        <View
          style={{
            width: HEADER_DISC,
            height: HEADER_DISC,
            borderRadius: radius.full,
            backgroundColor: dark
              ? alpha(colors.onInk, pressed ? 0.28 : 0.18)
              : pressed
                ? colors.sunk
                : colors.card,
            alignItems: 'center',
            justifyContent: 'center',
          }}
        >
          <Icon name={icon} size={iconSize.md} color={dark ? colors.onInk : colors.text} />
          {dot && <Dot />}
        </View>
      )}
    </Press>
  );
}

type BackButtonProps = {
  /**
   * Replaces the default action altogether, so `fallback` then has no effect.
   */
  onPress?: () => void;
  /** Where to go when there is no screen behind. */
  fallback?: string;
  label?: string;
  /**
   * Left undefined, it takes the 'light' default of HeaderIconButton.
   */
  variant?: HeaderVariant;
};

export function BackButton({ onPress, fallback = '/', label = 'Go back', variant }: BackButtonProps) {
  return (
    <HeaderIconButton
      icon="chevron-back"
      label={label}
      variant={variant}
      onPress={onPress ?? (() => goBackOr(fallback as Href))}
    />
  );
}

/**
 * Positioned absolutely within the disc, so it doesn't push the centred icon aside; it takes no
 * touches itself.
 */
function Dot() {
  return (
    <View
      style={{
        position: 'absolute',
        top: space[2],
        right: space[2],
        width: 8,
        height: 8,
        borderRadius: radius.full,
        backgroundColor: colors.accent,
        pointerEvents: 'none',
      }}
    />
  );
}
