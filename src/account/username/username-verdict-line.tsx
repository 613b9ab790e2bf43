import { ActivityIndicator } from 'react-native';
import type { UsernameCheck } from '@/core/people/use-username-check';
import { usernameVerdictLabel } from '@/core/people/usernames';
import { colors, iconSize, Row, space, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icons/icon';

type UsernameVerdictLineProps = {
  check: UsernameCheck;
  /** Says the username itself. */
  named?: boolean;
};

/** Under a field for a username: whether it can be the user's. */
export function UsernameVerdictLine({ check, named = false }: UsernameVerdictLineProps) {
  const words = wordsOf(check, named);
  if (!words) return null;
  const { text, icon, color = colors.textMuted } = words;
  return (
    <Row aria-live="polite" style={{ gap: space[2] }}>
      {check.checking && <ActivityIndicator size="small" color={color} />}
      {icon && <Icon name={icon} size={iconSize.sm} color={color} />}
      <Text variant="caption" color={color} style={{ flex: 1 }}>
        {text}
      </Text>
    </Row>
  );
}

function wordsOf(
  { value, verdict, checking, error }: UsernameCheck,
  named: boolean,
): { text: string; icon?: IconName; color?: string } | null {
  if (!value || verdict === 'current') return null;
  if (checking) return { text: 'Checking…' };
  if (error) return { text: error, color: colors.negative };
  switch (verdict) {
    case null:
      return null;
    case 'ok':
      return {
        text: named ? `@${value} is free` : 'Available',
        icon: 'checkmark-circle',
        color: colors.positive,
      };
    case 'taken':
    case 'reserved':
      return {
        text: named ? `@${value} is taken` : 'Not Available',
        icon: 'close-circle',
        color: colors.negative,
      };
    default:
      return { text: usernameVerdictLabel(verdict) };
  }
}
