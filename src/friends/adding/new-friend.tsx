import { View } from 'react-native';
import type { FoundProfile } from '@/core/people/profiles';
import { useProfileSearch } from '@/core/people/use-profile-search';
import { useSession } from '@/core/session/session-provider';
import { goBackOr } from '@/shell/navigation/leave';
import {
  Avatar,
  avatarSize,
  Button,
  colors,
  Group,
  Input,
  iconSize,
  ListRow,
  PAGE_PAD,
  radius,
  SheetScroll,
  SheetTop,
  space,
  Text,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { SkeletonGroup } from '@/ui/skeletons';
import { personInitials } from '../ledger/ledger-people';
import { accountName, useNewFriend } from './use-new-friend';

/** The sheet on which somebody joins the user's ledger. */
export function NewFriend() {
  const { session } = useSession();
  return session && <NewFriendForm userId={session.user.id} />;
}

function NewFriendForm({ userId }: { userId: string }) {
  const friend = useNewFriend(userId);
  const { account } = friend;
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title="Add a friend" onClose={() => goBackOr('/friends')} />
      <SheetScroll contentContainerStyle={{ padding: PAGE_PAD, paddingTop: 0, paddingBottom: space[8] }}>
        <PhotoButton friend={friend} />
        {account ? (
          <ChosenAccount account={account} onClear={() => friend.choose(null)} />
        ) : (
          <Input
            label="Name"
            placeholder="Dovi or @username"
            value={friend.name}
            onChangeText={friend.setName}
            onClear={() => friend.setName('')}
            autoFocus
            autoCapitalize={friend.searches ? 'none' : 'words'}
            autoCorrect={!friend.searches}
            maxLength={60}
            returnKeyType="done"
            onSubmitEditing={friend.save}
          />
        )}
        <Results text={friend.name} enabled={friend.searches} onChoose={friend.choose} />
        <Input
          label="Which one (optional)"
          placeholder="From work"
          value={friend.note}
          onChangeText={friend.setNote}
          maxLength={140}
        />
        <Button
          title={friend.saveLabel}
          loading={friend.saving}
          disabled={!friend.canSave}
          onPress={friend.save}
          style={{ marginTop: space[3] }}
        />
      </SheetScroll>
    </View>
  );
}

function PhotoButton({ friend }: { friend: ReturnType<typeof useNewFriend> }) {
  const { account, photo, photoBusy, name, pickPhoto } = friend;
  const shownName = account ? accountName(account) : name.trim();
  return (
    <Press
      label={photo ? 'Change photo' : 'Add a photo'}
      onPress={pickPhoto}
      disabled={photoBusy}
      busy={photoBusy}
      style={{ alignSelf: 'center', marginBottom: space[5], opacity: photoBusy ? 0.6 : 1 }}
    >
      <Avatar
        id={account?.id ?? 'new friend'}
        name={shownName}
        imageUrl={photo?.uri ?? account?.avatar_url}
        initials={personInitials(shownName)}
        size="lg"
        busy={photoBusy}
      />
      <View
        style={{
          position: 'absolute',
          right: -space[1],
          bottom: -space[1],
          width: avatarSize.xs,
          height: avatarSize.xs,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: radius.full,
          backgroundColor: colors.text,
        }}
      >
        <Icon name="camera-outline" size={iconSize.sm} color={colors.onInk} />
      </View>
    </Press>
  );
}

const ChosenAccount = ({ account, onClear }: { account: FoundProfile; onClear: () => void }) => (
  <Group title="Name" style={{ marginBottom: space[3] }}>
    <ListRow
      title={accountName(account)}
      caption={`@${account.username}`}
      avatar={faceOf(account)}
      singleLine
      right={
        <Press label="Clear" onPress={onClear} reach={space[3]}>
          <Icon name="close-circle" size={iconSize.md} color={colors.textFaint} />
        </Press>
      }
    />
  </Group>
);

type ResultsProps = { text: string; enabled: boolean; onChoose: (account: FoundProfile) => void };

function Results({ text, enabled, onChoose }: ResultsProps) {
  const { term, active, hits, searching, failed } = useProfileSearch(text, { enabled });
  if (!active) return null;
  if (hits?.length) {
    return (
      <Group style={{ marginBottom: space[3] }}>
        {hits.map((account) => (
          <ListRow
            key={account.id}
            title={accountName(account)}
            caption={[account.name?.trim() && `@${account.username}`, account.city]
              .filter(Boolean)
              .join(' · ')}
            avatar={faceOf(account)}
            onPress={() => onChoose(account)}
            singleLine
            chevron={false}
          />
        ))}
      </Group>
    );
  }
  if (searching) return <SkeletonGroup count={2} avatar={avatarSize.sm} style={{ marginBottom: space[3] }} />;
  return (
    <Text variant="caption" color={colors.textMuted} aria-live="polite" style={{ marginBottom: space[3] }}>
      {failed ? 'Could not search. Try again.' : `No match for @${term}`}
    </Text>
  );
}

const faceOf = (account: FoundProfile) => ({
  id: account.id,
  name: accountName(account),
  imageUrl: account.avatar_url,
  size: 'sm' as const,
});
