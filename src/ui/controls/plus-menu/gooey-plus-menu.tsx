import { useFocusEffect } from 'expo-router';
import { type ComponentProps, type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedReaction, useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { scheduleOnRN } from 'react-native-worklets';
import { hapticSelect } from '@/platform/haptics';
import { useLayer } from '@/platform/layers';
import { alpha, blend } from '../../base/palette';
import { colors, control, elevation, iconSize, isAndroid, PAGE_PAD, radius } from '../../base/tokens';
import { Icon } from '../../icons/icon';
import { useToastRoom } from '../../toasts/toast-room';
import { Press } from '../press';
import { CHOICE_STEP, Choice, type PlusMenuOption } from './choice';
import { useMenuMotion } from './menu-motion';
import { useOpenMenu } from './menu-open';

const MAX_CHOICES = 3;

/** What lies over the screen while the menu is open. */
export const MENU_VEIL = alpha(colors.bg, 0.6);

/** Choices rise past their places before they settle. */
const OVERSHOOT_ROOM = 1.12;

type GooeyPlusMenuProps = {
  /** What a screen reader says of the button. */
  label: string;
  /** The first three count. */
  options: readonly PlusMenuOption[];
  /** Extra distance from the screen's bottom. */
  bottom?: number;
  /** Closes the menu when it becomes true. */
  hidden?: SharedValue<boolean>;
  /** Told how far the menu dims its layer, for what stands beyond that layer. */
  veil?: SharedValue<number>;
  /** Of the menu's frame. */
  style?: ComponentProps<typeof Animated.View>['style'];
  /** The button's icon, in place of a plus. */
  glyph?: (color: string, size: number) => ReactNode;
};

/** A floating button that drops a few choices. It fills the layer that it stands in, above the screen's content. */
export function GooeyPlusMenu({
  label,
  options,
  bottom = 0,
  hidden,
  veil,
  style,
  glyph,
}: GooeyPlusMenuProps) {
  const safe = useSafeAreaInsets();
  const fromBottom = PAGE_PAD + safe.bottom + bottom;
  useToastRoom(fromBottom + control.fab);
  const shown = options.slice(0, MAX_CHOICES);
  const { choices, turn, dip, run } = useMenuMotion();
  const box = useRef<View>(null);
  const button = useRef<View>(null);

  const [open, setOpen] = useState(false);
  // Two presses can come before the next drawing.
  const isOpen = useRef(false);
  const change = useCallback(
    (next: boolean) => {
      if (next === isOpen.current) return;
      isOpen.current = next;
      setOpen(next);
      run(next);
      if (next) hapticSelect();
    },
    [run],
  );
  const close = () => {
    change(false);
    // What had the keyboard is gone.
    if (!isAndroid) button.current?.focus();
  };

  useLayer(open, close);
  useOpenMenu(open);
  useFocusEffect(useCallback(() => () => change(false), [change]));

  const closeFromUI = useCallback(() => change(false), [change]);
  // In a browser the menu also closes when the keyboard goes on to what lies behind it, be it by way of the window.
  useEffect(() => {
    if (isAndroid || !open) return;
    const follow = ({ target }: FocusEvent) => {
      const menu = box.current as unknown as HTMLElement | null;
      if (!menu?.contains(target as Node)) closeFromUI();
    };
    document.addEventListener('focusin', follow);
    return () => document.removeEventListener('focusin', follow);
  }, [open, closeFromUI]);
  useAnimatedReaction(
    () => hidden?.value,
    (now, before) => {
      if (now && before === false) scheduleOnRN(closeFromUI);
    },
  );

  useAnimatedReaction(
    () => turn.value,
    (now) => {
      if (veil) veil.value = now;
    },
  );

  const dimmed = useAnimatedStyle(() => ({ opacity: turn.value }));
  const dipped = useAnimatedStyle(() => ({ transform: [{ translateY: dip.value }] }));

  return (
    <View
      ref={box}
      role={open ? 'dialog' : undefined}
      aria-modal={open || undefined}
      aria-label={open ? label : undefined}
      pointerEvents="box-none"
      style={StyleSheet.absoluteFill}
    >
      {/* In a browser an animated style can't say "box-none", so that the property does. */}
      {/* The keyboard comes to the button first, to the choices from the nearest on, and to the scrim last. */}
      <Animated.View
        pointerEvents="box-none"
        style={[
          {
            position: 'absolute',
            left: 0,
            right: 0,
            bottom: fromBottom,
            height: control.fab + CHOICE_STEP * shown.length * OVERSHOOT_ROOM + 22,
            zIndex: 1,
          },
          style,
        ]}
      >
        <Animated.View pointerEvents="box-none" style={[StyleSheet.absoluteFill, dipped]}>
          <Press
            ref={button}
            label={label}
            aria-expanded={open}
            onPress={() => change(!isOpen.current)}
            style={[styles.button, elevation.float]}
            pressedStyle={{
              backgroundColor: blend(colors.text, colors.shadow, 0.08),
              transform: [{ scale: 0.98 }],
            }}
          >
            <ButtonIcon turn={turn} glyph={glyph} />
          </Press>
          {shown.map((option, index) => (
            <Choice
              key={option.key}
              option={option}
              motion={choices[index]!}
              centre={control.fab / 2}
              rise={-CHOICE_STEP * (index + 1)}
              open={open}
              onPress={() => {
                close();
                option.onPress();
              }}
            />
          ))}
        </Animated.View>
      </Animated.View>
      <Animated.View
        pointerEvents={open ? 'auto' : 'none'}
        aria-hidden={!open}
        importantForAccessibility={open ? 'auto' : 'no-hide-descendants'}
        style={[StyleSheet.absoluteFill, { backgroundColor: MENU_VEIL }, dimmed]}
      >
        <Press label="Close menu" onPress={close} tabIndex={open ? 0 : -1} style={{ flex: 1 }} />
      </Animated.View>
    </View>
  );
}

/** A plus that turns into a cross, or the caller's glyph that gives way to one. */
function ButtonIcon({ turn, glyph }: { turn: SharedValue<number>; glyph: GooeyPlusMenuProps['glyph'] }) {
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${45 * turn.value}deg` }] }));
  const leaving = useAnimatedStyle(() => ({ opacity: 1 - turn.value }));
  const coming = useAnimatedStyle(() => ({ opacity: turn.value }));
  const look = { size: iconSize.lg, color: colors.onInk };
  if (!glyph) {
    return (
      <Animated.View style={turned}>
        <Icon name="add" {...look} />
      </Animated.View>
    );
  }
  return (
    <>
      <Animated.View style={leaving}>{glyph(look.color, look.size)}</Animated.View>
      <Animated.View style={[{ position: 'absolute' }, coming]}>
        <Icon name="close" {...look} />
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: PAGE_PAD,
    bottom: 0,
    width: control.fab,
    height: control.fab,
    borderRadius: radius.full,
    backgroundColor: colors.text,
    alignItems: 'center',
    justifyContent: 'center',
    // Choices come out from beneath it.
    zIndex: 1,
  } satisfies ViewStyle,
});
