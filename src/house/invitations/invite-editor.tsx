import { useRef } from 'react';
import { type TextInput, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import type { InviteResult } from '@/core/invitations/group-invitations';
import {
  Avatar,
  Button,
  Card,
  colors,
  control,
  HoviIconTile,
  Input,
  iconSize,
  Row,
  Screen,
  SectionTitle,
  SHEET_HEADER_TOP,
  SheetFoot,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { fadeAway, glide } from '@/ui/base/glide';
import { duration } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { type ListedInvitee, useInviteList } from './use-invite-list';

type InviteEditorProps = {
  houseId: string;
  onSent: (results: InviteResult[]) => void;
  onClose: () => void;
};

/** Collects the people to invite, and sends all their invitations at once. */
export function InviteEditor({ houseId, onSent, onClose }: InviteEditorProps) {
  const invites = useInviteList(houseId, onSent);
  const { list } = invites;
  const emailField = useRef<TextInput>(null);

  async function add(): Promise<void> {
    if (await invites.add()) emailField.current?.focus();
  }

  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader title="Add housemates" onClose={onClose} />
      <Text variant="title2" accessibilityRole="header">
        Invite by email
      </Text>
      {list.length > 0 && (
        <View>
          <SectionTitle detail={String(list.length)}>Ready to invite</SectionTitle>
          {list.map((invitee) => (
            <InviteeRow
              key={invitee.email}
              invitee={invitee}
              onRemove={() => invites.remove(invitee.email)}
            />
          ))}
        </View>
      )}
      <Animated.View layout={glide} style={{ marginTop: space[4] }}>
        <Card pad="compact">
          <Row style={{ gap: space[3], marginBottom: space[4] }}>
            <HoviIconTile
              icon="add-housemate"
              tint={colors.accentInk}
              background={colors.accentWash}
              active
            />
            <Text variant="title3" style={{ flex: 1 }}>
              {list.length ? 'Another housemate' : 'New housemate'}
            </Text>
          </Row>
          <Input
            label="Name (optional)"
            value={invites.name}
            onChangeText={invites.setName}
            autoCapitalize="words"
            autoComplete="name"
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => emailField.current?.focus()}
          />
          <Input
            ref={emailField}
            label="Email address"
            value={invites.address}
            onChangeText={invites.setAddress}
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete="email"
            keyboardType="email-address"
            returnKeyType="done"
            submitBehavior="submit"
            onSubmitEditing={() => void add()}
            error={invites.error || undefined}
          />
          <Button
            title="Add to invite list"
            variant="secondary"
            loading={invites.checking}
            disabled={!invites.address.trim()}
            onPress={() => void add()}
          />
        </Card>
      </Animated.View>
      <SheetFoot>
        <Button
          title={list.length > 1 ? `Send ${list.length} invites` : 'Send invite'}
          icon="mail-outline"
          loading={invites.sending}
          disabled={!list.length}
          onPress={() => void invites.send()}
        />
      </SheetFoot>
    </Screen>
  );
}

function InviteeRow({ invitee, onRemove }: { invitee: ListedInvitee; onRemove: () => void }) {
  const { name, email, resend } = invitee;
  return (
    <Animated.View
      entering={FadeIn.duration(duration.fast)}
      exiting={fadeAway}
      layout={glide}
      style={{ flexDirection: 'row', alignItems: 'center', gap: space[3], minHeight: control.row }}
    >
      <Avatar name={name || email} size="md" />
      <View style={{ flex: 1 }}>
        <Text variant="title3" numberOfLines={nameLines()}>
          {name || email}
        </Text>
        {name && (
          <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()}>
            {email}
          </Text>
        )}
        {resend && (
          <Text variant="caption" color={colors.textMuted}>
            Already invited · this resends
          </Text>
        )}
      </View>
      <Press
        label={`Remove ${name || email}`}
        onPress={onRemove}
        reach={10}
        style={{
          width: control.target,
          height: control.target,
          alignItems: 'center',
          justifyContent: 'center',
        }}
        pressedStyle={{ opacity: 0.55 }}
      >
        <Icon name="trash-outline" size={iconSize.md} color={colors.textMuted} />
      </Press>
    </Animated.View>
  );
}
