import { colors, iconSize, Row, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

type DateTileProps = {
  label: string;
  text: string;
  /** The text stands for "no day". */
  muted?: boolean;
  /** Its date chooser is open. */
  open: boolean;
  invalid?: boolean;
  onPress: () => void;
};

/** A day that opens its chooser. */
export function DateTile({ label, text, muted = false, open, invalid = false, onPress }: DateTileProps) {
  const ink = open ? colors.onInk : muted ? colors.textMuted : colors.text;
  const ground = open ? colors.text : colors.sunk;
  return (
    <Press
      label={`${label}, ${muted ? 'not sure' : text}. Pick a date`}
      aria-expanded={open}
      onPress={onPress}
      style={{
        flex: 1,
        gap: space[1],
        paddingVertical: space[3],
        paddingHorizontal: space[2],
        borderWidth: 1,
        borderColor: invalid && !open ? colors.negative : ground,
        borderRadius: radius.md,
        backgroundColor: ground,
      }}
      pressedStyle={!open && { backgroundColor: colors.border }}
    >
      <Text variant="caption" color={open ? colors.onInk : colors.textMuted}>
        {label}
      </Text>
      <Row style={{ gap: space[1] }}>
        <Icon name="calendar-outline" size={iconSize.sm} color={ink} />
        <Text
          variant="bodyStrong"
          color={ink}
          tabular
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.3}
          style={{ flex: 1 }}
        >
          {text}
        </Text>
      </Row>
    </Press>
  );
}
