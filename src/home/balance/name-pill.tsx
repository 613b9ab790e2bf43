import { useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { bodyMedium, iconSize, MAX_FONT_SCALE_TIGHT, radius } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { CardInk, INK, inkAt } from './card-ink';
import { MovingText } from './moving-text';
import { NATURAL } from './use-view-switch';

const MAX_WIDTH = 220;
const ICON_GAP = 6;

type NamePillProps = {
  label: string;
  /** Of the label as measured. */
  width: number | undefined;
  labelWidth: SharedValue<number>;
  labelOpacity: SharedValue<number>;
  /** Absent where there is no other balance. */
  onSwitch?: () => void;
};

/** Which balance shows, and the way to the next one. */
export function NamePill({ label, width, labelWidth, labelOpacity, onSwitch }: NamePillProps) {
  const ink = useContext(CardInk);
  const clip = useAnimatedStyle(() => ({
    width: labelWidth.value === NATURAL ? 'auto' : labelWidth.value,
    opacity: labelOpacity.value,
  }));
  const lightIcon = useAnimatedStyle(() => ({ opacity: labelOpacity.value * (1 - (ink?.value ?? 0)) }));
  const darkIcon = useAnimatedStyle(() => ({ opacity: labelOpacity.value * (ink?.value ?? 0) }));
  if (!onSwitch) {
    return (
      <View style={[styles.pill, { pointerEvents: 'none' }]}>
        <NameText label={label} />
      </View>
    );
  }
  return (
    <Press
      label={`${label}. Switch balance view`}
      accessibilityHint="Shows the next balance"
      onPress={onSwitch}
      reach={6}
      style={styles.pill}
      pressedStyle={{ opacity: 0.7 }}
    >
      <Animated.View style={[{ overflow: 'hidden' }, clip]}>
        <View style={{ width }}>
          <NameText label={label} gap />
        </View>
      </Animated.View>
      <View>
        <Animated.View style={lightIcon}>
          <Icon name="repeat-outline" size={iconSize.sm} color={INK.cycle[0]} />
        </Animated.View>
        <Animated.View style={[StyleSheet.absoluteFill, darkIcon]}>
          <Icon name="repeat-outline" size={iconSize.sm} color={INK.cycle[1]} />
        </Animated.View>
      </View>
    </Press>
  );
}

/** A balance's name, with room for the icon behind it. */
export function NameText({ label, gap = false }: { label: string; gap?: boolean }) {
  const ink = useContext(CardInk);
  const color = useAnimatedStyle(() => ({ color: inkAt(INK.text, ink?.value ?? 0) }));
  return (
    <View style={{ flexDirection: 'row', paddingRight: gap ? ICON_GAP : 0 }}>
      <MovingText
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={[bodyMedium, { maxWidth: MAX_WIDTH }, color]}
      >
        {label}
      </MovingText>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    minHeight: 32,
    borderRadius: radius.full,
  },
});
