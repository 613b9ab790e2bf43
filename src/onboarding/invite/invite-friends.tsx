import { router, useLocalSearchParams } from 'expo-router';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { inviteEach, inviteUserToGroup, userInviteErrorMessage } from '@/core/invitations/group-invitations';
import { useProfileSearch } from '@/core/people/use-profile-search';
import { normaliseUsername, USERNAME_MIN } from '@/core/people/usernames';
import { useSession } from '@/core/session/session-provider';
import { toggleIn } from '@/money/expense-filter';
import { fullNames } from '@/money/person-labels';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { afterClosing, goBackOr, useLeave } from '@/shell/navigation/leave';
import {
  Avatar,
  Button,
  ChosenTick,
  colors,
  Ghost,
  Group,
  Input,
  PAGE_PAD,
  SheetFoot,
  SheetScroll,
  SheetTop,
  space,
  Text,
} from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { SkeletonGroup } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import { showToast } from '@/ui/toasts';
import { type Invitable, useInvitablePeople } from './use-invitable-people';

const close = () => goBackOr('/');
const goToFriends = () => afterClosing(() => router.push('/people'), 260);

/** Invites people who are on Hovi already into a house or trip: friends, or anybody by their username. */
export function InviteFriends() {
  const { group, find } = useLocalSearchParams<{ group?: string; find?: string }>();
  const { house, refreshHouse } = useSession();
  const groupId = group ?? house?.id;
  const finds = find === '1';
  const [query, setQuery] = useState('');
  const [chosen, setChosen] = useState<string[]>([]);
  const [sending, setSending] = useState(false);
  const leave = useLeave('/');
  const { people, failed, retry } = useInvitablePeople(groupId);
  const search = useProfileSearch(query, { enabled: finds, pauseMs: 250 });
  const found: Invitable[] | null = search.searching ? null : search.hits;
  const names = useRef(new Map<string, string>());
  for (const { id, name } of [...(people?.friends ?? []), ...(found ?? [])]) {
    if (name) names.current.set(id, name);
  }
  if (!groupId) return <NotFoundSheet title={finds ? 'Find people' : 'Invite friends'} />;
  const hasFriends = people !== null && people.friends.length > 0;

  async function invite(): Promise<void> {
    if (!groupId || !chosen.length || sending) return;
    setSending(true);
    const failures = await inviteEach(chosen, (id) => inviteUserToGroup(groupId, id));
    const lines = failures.map(
      ({ id, error }) => `${names.current.get(id) ?? 'Someone'}: ${userInviteErrorMessage(error)}`,
    );
    setSending(false);
    await refreshHouse();
    if (lines.length === 1) showToast(lines[0]!);
    else if (lines.length && lines.length === chosen.length) showToast('Nobody was invited');
    else if (lines.length) showToast(`${lines.length} invites didn’t send`);
    leave();
  }

  const content = () => {
    if (finds) {
      if (normaliseUsername(query).length < USERNAME_MIN) {
        return <Hint text="Type at least three letters of their @username." />;
      }
      if (!found) return <SkeletonGroup count={2} />;
      return found.length ? list(found) : <Hint text="Nobody on Hovi by that @username." />;
    }
    if (failed) return <RetryBanner message="Couldn’t load your friends." onRetry={retry} />;
    if (!people) return <SkeletonGroup count={4} />;
    if (!people.friends.length) {
      return (
        <>
          <View style={{ alignItems: 'center', paddingTop: space[5] }}>
            <Ghost kind="person" badge="+" />
          </View>
          <SheetFoot>
            <Text color={colors.textMuted} style={{ textAlign: 'center', paddingBottom: space[3] }}>
              Add friends from People first.
            </Text>
            <Button title="Go to People" variant="secondary" onPress={goToFriends} />
          </SheetFoot>
        </>
      );
    }
    const friends = people.friends.filter((friend) => matches(friend, normaliseUsername(query)));
    return friends.length ? list(friends) : <Hint text="No friend matches that." />;
  };
  const list = (shown: Invitable[]) => {
    const spokenNames = fullNames(shown);
    return (
      <Group clip>
        {shown.map((person, index) => (
          <PersonRow
            key={person.id}
            person={person}
            spokenName={spokenNames.get(person.id)}
            first={index === 0}
            status={people?.members.has(person.id) ? 'IN' : people?.invited.has(person.id) ? 'INVITED' : null}
            chosen={chosen.includes(person.id)}
            onPress={() => setChosen((ids) => toggleIn(ids, person.id))}
          />
        ))}
      </Group>
    );
  };

  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <SheetTop title={finds ? 'Find people' : 'Invite friends'} onClose={close} closeButton>
        {(finds || hasFriends) && (
          <Input
            placeholder={finds ? '@username' : 'Search by name or @username'}
            leading="search"
            value={query}
            onChangeText={setQuery}
            autoFocus={finds}
            autoCapitalize="none"
            autoCorrect={false}
            returnKeyType="search"
          />
        )}
      </SheetTop>
      <SheetScroll contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingVertical: space[2] }}>
        {content()}
        {(finds || hasFriends) && (
          <SheetFoot>
            <Button
              title={chosen.length ? `Invite ${chosen.length}` : 'Invite'}
              disabled={!chosen.length}
              loading={sending}
              onPress={() => void invite()}
            />
          </SheetFoot>
        )}
      </SheetScroll>
    </View>
  );
}

const matches = ({ name, username }: Invitable, query: string) =>
  !query || Boolean(name?.toLowerCase().includes(query) || username?.includes(query));

const Hint = ({ text }: { text: string }) => (
  <Text
    color={colors.textMuted}
    aria-live="polite"
    style={{ textAlign: 'center', paddingVertical: space[6] }}
  >
    {text}
  </Text>
);

type PersonRowProps = {
  person: Invitable;
  spokenName?: string;
  first: boolean;
  /** Why they can't be invited. */
  status: 'IN' | 'INVITED' | null;
  chosen: boolean;
  onPress: () => void;
};

function PersonRow({
  person: { id, name, username, avatar_url },
  spokenName,
  first,
  status,
  chosen,
  onPress,
}: PersonRowProps) {
  const shownName = name || username || 'Someone';
  return (
    <Press
      role="checkbox"
      label={spokenName || shownName}
      selected={chosen}
      disabled={status !== null}
      onPress={onPress}
      style={[styles.row, !first && styles.line, status !== null && { opacity: 0.55 }]}
      pressedStyle={{ opacity: 0.6 }}
    >
      <View>
        <Avatar id={id} name={shownName} imageUrl={avatar_url} />
        {chosen && <ChosenTick />}
      </View>
      <View style={{ flex: 1 }}>
        <Text variant="title3" numberOfLines={nameLines()}>
          {shownName}
        </Text>
        {username && (
          <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()}>
            @{username}
          </Text>
        )}
      </View>
      {status && (
        <Text variant="micro" color={colors.textMuted}>
          {status}
        </Text>
      )}
    </Press>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space[3], padding: space[4], outlineOffset: -2 },
  line: { borderTopWidth: 1, borderTopColor: colors.hairline },
});
