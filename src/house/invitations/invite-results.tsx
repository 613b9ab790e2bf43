import { View } from 'react-native';
import type { InviteResult } from '@/core/invitations/group-invitations';
import { plural } from '@/money/text';
import {
  Button,
  colors,
  Group,
  iconSize,
  ListRow,
  radius,
  Screen,
  SHEET_HEADER_TOP,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { Icon } from '@/ui/icons/icon';

const BADGE = 64;

type InviteResultsProps = {
  results: readonly InviteResult[];
  onMore: () => void;
  onClose: () => void;
};

/** What became of each invitation. */
export function InviteResults({ results, onMore, onClose }: InviteResultsProps) {
  const sent = results.filter((result) => result.sent).length;
  const left = results.length - sent;
  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader title="Invites sent" onClose={onClose} />
      <View style={{ alignItems: 'center', gap: space[3], marginBottom: space[6] }}>
        <View
          style={{
            width: BADGE,
            height: BADGE,
            borderRadius: radius.full,
            backgroundColor: colors.positiveWash,
            alignItems: 'center',
            justifyContent: 'center',
          }}
        >
          <Icon name="checkmark" size={iconSize.lg} color={colors.positive} />
        </View>
        <Text variant="title2" accessibilityRole="header">
          {sent ? `${plural(sent, 'invite')} sent` : 'Nothing was sent'}
        </Text>
        {left > 0 && (
          <Text
            color={colors.textMuted}
          >{`${plural(left, 'invite')} ${left === 1 ? 'was' : 'were'} not sent.`}</Text>
        )}
      </View>
      <Group title="Invited">
        {results.map((result) => (
          <ListRow
            key={result.email}
            avatar={{ name: result.name || result.email }}
            title={result.name || result.email}
            right={
              <Icon
                name={result.sent ? 'checkmark-circle' : 'alert-circle'}
                size={iconSize.md}
                color={result.sent ? colors.positive : colors.negative}
              />
            }
          >
            <Text variant="caption" color={result.sent ? colors.textMuted : colors.negative}>
              {outcomeOf(result)}
            </Text>
          </ListRow>
        ))}
      </Group>
      <View style={{ gap: space[3] }}>
        <Button title="Invite more" variant="secondary" onPress={onMore} />
        <Button title="Done" onPress={onClose} />
      </View>
    </Screen>
  );
}

function outcomeOf({ sent, emailed, emailError, error }: InviteResult): string {
  if (!sent) return error || 'Could not be invited';
  if (emailed) return 'Invite sent · waiting for them to accept';
  // An address gets one e-mail a day.
  if (!emailError) return 'Invite renewed · they were emailed in the last day';
  return `Invite saved, but the email could not be sent — ${emailError}`;
}
