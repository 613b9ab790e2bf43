/*
 * Looks up the parked invitation code, then the preview that belongs to it, and shows the group's
 * name once it is there. With no code, no preview or a failed lookup it draws nothing, so a screen
 * can place it without checking first.
 */
import { useEffect, useState } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { parkedInvitePreview } from '@/core/invitations/group-previews';
import { peekPendingInvite } from '@/core/invitations/parked-codes';
import { colors, iconSize, Row, radius, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

/** Tells somebody who came by an invitation link which group they are about to join. */
export function PendingInviteBanner({ style }: { style?: StyleProp<ViewStyle> }) {
  const [name, setName] = useState<string | null>(null);

  useEffect(() => {
    // The lookup may finish after the banner has gone; the flag then keeps it from setting the
    // name.
    let shown = true;
    void (async () => {
      const code = await peekPendingInvite();
      const preview = code && (await parkedInvitePreview(code));
      if (preview && shown) setName(preview.name);
    })().catch(() => {});
    return () => {
      shown = false;
    };
  }, []);

  if (!name) return null;
  return (
    <Row
      style={[
        {
          gap: space[2],
          backgroundColor: colors.accentWash,
          borderRadius: radius.md,
          padding: space[3],
          paddingHorizontal: space[4],
        },
        style,
      ]}
    >
      <Icon name="home-outline" size={iconSize.sm} color={colors.accentInk} />
      <Text variant="bodyStrong" style={{ flex: 1 }}>
        You’re joining {name}
      </Text>
    </Row>
  );
}
