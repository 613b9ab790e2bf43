/*
 * Draws one unanswered invitation as a list row, with the name, the address when that isn't the
 * title already, the date and the buttons to resend or cancel. The buttons are built once and then
 * placed by letter size: at the right edge normally, under the captions when letters are large.
 * The row keeps no state of its own; the parent passes the handlers and says whether a resend is
 * running.
 */
import { View } from 'react-native';
import { shortDateOnPhone } from '@/money/dates';
import { Button, colors, control, iconSize, ListRow, rowCaption, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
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
  const buttonsBelow = useLargeLetters();
  // With neither handler this is undefined, so no buttons appear in either place.
  const buttons = (onResend || onCancel) && (
    <View style={{ flexDirection: 'row', alignItems: 'center', marginLeft: buttonsBelow ? -space[2] : 0 }}>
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
  );
  // An invite with a name has its address as the first caption. One with only an address takes
  // that as its title, in the smaller size, and shows just the date below.
  return (
    <ListRow
      first={first}
      avatar={{ name, imageUrl: invite.photo, placeholder: true }}
      title={name}
      // An address is one long word.
      titleSmall={name === invite.email}
      right={buttonsBelow ? undefined : buttons}
    >
      {[invite.name && invite.email, `invited ${shortDateOnPhone(invite.created_at)}`].map(
        (line) =>
          line && (
            <Text key={line} color={colors.textMuted} numberOfLines={nameLines()} style={rowCaption}>
              {line}
            </Text>
          ),
      )}
      {buttonsBelow && buttons}
    </ListRow>
  );
}

type RowIconButtonProps = { icon: IconName; label: string; onPress: () => void };

/**
 * The square is sized for a finger, not for the icon; the negative margin stops its empty edge
 * from pushing the icon inwards.
 */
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
