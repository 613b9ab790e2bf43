import { type ReactNode, type Ref, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { colors, control, iconSize, MAX_FONT_SCALE_TIGHT, pressedOpacity, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { glide } from '@/ui/base/glide';
import { duration, reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

/** How the form's cards follow their content to a new height. */
export const formLayout = () => (reduceMotion() ? undefined : glide);

/** The card of a form's settings. */
export function FormRows({ children }: { children: ReactNode }) {
  return (
    <Animated.View layout={formLayout()} style={formCard}>
      {children}
    </Animated.View>
  );
}

type FormRowProps = {
  /** The row and what it has unfolded. */
  ref?: Ref<View>;
  icon: IconName;
  label: string;
  value: ReactNode;
  /** How the value is spoken. */
  accessibilityValue: string;
  onPress: () => void;
  /** Without the line along the top. */
  first?: boolean;
  disabled?: boolean;
  /** Only for a row that unfolds. */
  open?: boolean;
  onContentLayout?: () => void;
  /** The editor that it unfolds. */
  children?: ReactNode;
};

/** One setting of a form, which may unfold its editor in place. */
export function FormRow({
  ref,
  icon,
  label,
  value,
  accessibilityValue,
  onPress,
  first = false,
  disabled = false,
  open,
  onContentLayout,
  children,
}: FormRowProps) {
  const [still] = useState(reduceMotion);
  return (
    <View ref={ref} collapsable={false} style={styles.ground}>
      {!first && <View style={styles.line} />}
      <Press
        label={`${label}, ${accessibilityValue}`}
        onPress={onPress}
        disabled={disabled}
        aria-expanded={open}
        style={[styles.row, disabled && { opacity: 0.4 }]}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <Icon name={icon} size={iconSize.md} color={colors.textMuted} />
        <View style={styles.words}>
          <Text color={colors.textMuted} numberOfLines={1} style={{ flexGrow: 1 }}>
            {label}
          </Text>
          <View style={styles.value}>{value}</View>
        </View>
        <Icon
          name={open === undefined ? 'chevron-forward' : open ? 'chevron-up' : 'chevron-down'}
          size={iconSize.sm}
          color={colors.textFaint}
        />
      </Press>
      {open && (
        <Animated.View
          entering={still ? undefined : FadeIn.duration(duration.fast)}
          exiting={still ? undefined : FadeOut.duration(duration.instant)}
          onLayout={onContentLayout}
          style={styles.content}
        >
          {children}
        </Animated.View>
      )}
    </View>
  );
}

export function RowValue({ children, color }: { children: string; color?: string }) {
  return (
    <Text variant="bodyStrong" color={color} numberOfLines={nameLines()} style={{ flexShrink: 1 }}>
      {children}
    </Text>
  );
}

/** Stands before a value that the app has guessed. */
export function AutoTag() {
  return (
    <View style={styles.tag}>
      <Text
        variant="micro"
        color={colors.textMuted}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={{ textTransform: 'none' }}
      >
        Auto
      </Text>
    </View>
  );
}

export const formCard: ViewStyle = {
  borderRadius: radius.md,
  borderWidth: StyleSheet.hairlineWidth,
  borderColor: colors.border,
  backgroundColor: colors.card,
  overflow: 'hidden',
};

const styles = StyleSheet.create({
  // Hides what the row above has folded, which fades while this one is back in its place.
  ground: { backgroundColor: colors.card },
  line: {
    height: StyleSheet.hairlineWidth,
    marginLeft: space[4] + iconSize.md + space[3],
    backgroundColor: colors.hairline,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    minHeight: control.row,
    paddingHorizontal: space[4],
    paddingVertical: space[2],
    // The card's rounded corners would cut off a focus ring.
    outlineOffset: -2,
  },
  // A value that has no room beside its label stands below it.
  words: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space[3] },
  value: { flexDirection: 'row', maxWidth: '100%' },
  content: { paddingHorizontal: space[4], paddingBottom: space[4] },
  tag: {
    height: iconSize.lg,
    justifyContent: 'center',
    paddingHorizontal: space[2],
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
  },
});
