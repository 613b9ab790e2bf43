import { StyleSheet, View } from 'react-native';
import { colors, control, iconSize, MAX_FONT_SCALE_TIGHT, pressedOpacity, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

const ACTIONS = {
  paid: { label: 'Paid', icon: 'checkmark', fill: colors.accent, ink: colors.onAccent },
  received: { label: 'Got it', icon: 'checkmark', fill: colors.positive, ink: colors.onInk },
  unpaid: { label: 'Not paid', icon: 'close', fill: colors.sunk, ink: colors.text },
} as const;

type ActionPillProps = {
  marks: keyof typeof ACTIONS;
  /** Told after the label, since every payment has the same. */
  about: string;
  small?: boolean;
  held?: boolean;
  onPress: () => void;
};

/** Marks a payment as made, as arrived, or as neither. */
export function ActionPill({ marks, about, small = false, held = false, onPress }: ActionPillProps) {
  const { label, icon, fill, ink } = ACTIONS[marks];
  return (
    <Press
      label={`${label}, ${about}`}
      reach={small ? 6 : 2}
      disabled={held}
      onPress={onPress}
      style={[styles.pill, small && styles.small, { backgroundColor: fill }, held && { opacity: 0.4 }]}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <PillContent icon={icon} label={label} ink={ink} />
    </Press>
  );
}

type StatePillProps = { label: string; icon: IconName; tone: 'positive' | 'iou' };

/** What has become of a payment. */
export const StatePill = ({ label, icon, tone }: StatePillProps) => (
  <View style={[styles.pill, { backgroundColor: tone === 'iou' ? colors.border : colors.positiveWash }]}>
    <PillContent icon={icon} label={label} ink={tone === 'iou' ? colors.text : colors.positive} />
  </View>
);

const PillContent = ({ icon, label, ink }: { icon: IconName; label: string; ink: string }) => (
  <>
    <Icon name={icon} size={iconSize.sm} color={ink} />
    <Text variant="bodyStrong" color={ink} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
      {label}
    </Text>
  </>
);

const styles = StyleSheet.create({
  pill: {
    width: 96,
    height: control.buttonSm,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: space[1],
    borderRadius: radius.full,
  },
  small: { width: 'auto', minWidth: 84, height: 32, paddingHorizontal: space[2] },
});
