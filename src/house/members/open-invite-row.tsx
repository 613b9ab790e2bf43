import { View } from 'react-native';
import { Button, colors, control, iconSize, ListRow, Text } from '@/ui';
import { Icon, type IconName } from '@/ui/icon';
import { Press } from '@/ui/press';
import { rowCaption } from '@/ui/tokens';
import { dayAndMonth } from '../short-date';
import { inviteName, type OpenInvite } from './use-open-invites';

type OpenInviteRowProps = {
  invite: OpenInvite;
  first: boolean;
  resending: boolean;
  onResend?: () => void;
  onCancel?: () => void;
};

/** An invitation that waits for an answer. */
export function OpenInviteRow({ invite, first, resending, onResend, onCancel }: OpenInviteRowProps) {
  const name = inviteName(invite);
  const address = invite.name && invite.email;
  const invited = `invited ${dayAndMonth(invite.created_at)}`;
  return (
    <ListRow
      first={first}
      avatar={{ name, imageUrl: invite.photo, placeholder: true }}
      title={name}
      singleLine
      caption={address || invited}
      right={
        (onResend || onCancel) && (
          <View style={{ flexDirection: 'row', alignItems: 'center' }}>
            {onResend && (
              <Button
                title="Resend"
                variant="ghost"
                small
                loading={resending}
                onPress={onResend}
                style={{ paddingHorizontal: 8 }}
              />
            )}
            {onCancel && (
              <RowIconButton
                icon="close-circle-outline"
                label={`Cancel the invite to ${name}`}
                onPress={onCancel}
              />
            )}
          </View>
        )
      }
    >
      {address && (
        <Text color={colors.textMuted} numberOfLines={1} style={rowCaption}>
          {invited}
        </Text>
      )}
    </ListRow>
  );
}

type RowIconButtonProps = { icon: IconName; label: string; onPress: () => void };

function RowIconButton({ icon, label, onPress }: RowIconButtonProps) {
  return (
    <Press
      label={label}
      onPress={onPress}
      reach={6}
      style={{
        width: control.target,
        height: control.target,
        marginRight: -12,
        alignItems: 'center',
        justifyContent: 'center',
      }}
      pressedStyle={{ opacity: 0.55 }}
    >
      <Icon name={icon} size={iconSize.md} color={colors.textMuted} />
    </Press>
  );
}
