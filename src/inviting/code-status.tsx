import { colors, iconSize, Row, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

type CodeStatusProps = {
  /** How long the code works, or that it has expired. */
  text: string;
  expired?: boolean;
  busy: boolean;
  /** Ends the code, and gets another. */
  onRenew: () => void;
};

/** How long a code works, with the way to another one. */
export function CodeStatus({ text, expired = false, busy, onRenew }: CodeStatusProps) {
  const color = expired ? colors.negative : colors.textMuted;
  return (
    <Row style={{ gap: space[2], marginBottom: space[4] }}>
      <Icon name={expired ? 'alert-circle-outline' : 'time-outline'} size={iconSize.sm} color={color} />
      <Text variant="caption" color={color} aria-live="polite" style={{ flex: 1 }}>
        {busy ? 'Getting a new code…' : text}
      </Text>
      <Press
        label="New code"
        reach={8}
        disabled={busy}
        onPress={onRenew}
        style={busy && { opacity: 0.4 }}
        pressedStyle={{ opacity: 0.5 }}
      >
        <Text variant="captionMedium">New code</Text>
      </Press>
    </Row>
  );
}
