import { useRef, useState } from 'react';
import type { TextInput, View } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { JOIN_ORIGIN } from '@/core/invitations/join-codes';
import { friendErrorMessage } from '@/core/people/friendships';
import { suggestFromMembers } from '@/core/people/shared-groups';
import { useProfileSearch } from '@/core/people/use-profile-search';
import { bannerProblem } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { InviteCardHost, type ShareableInvite, shareInvite } from '@/inviting';
import { firstNameOr } from '@/money/person-labels';
import { colors, EmptyState, Group, Input, ListRow, OfflineNotice, space, Text } from '@/ui';
import { APP_ICONS } from '@/ui/icons/app-icons';
import { SkeletonGroup } from '@/ui/skeletons';
import { AppRefreshControl, PageProblem } from '@/ui/states';
import { AccountPage } from '../account-page';
import { fetchPeople, type People as Known } from './people-data';
import {
  BlockedGroup,
  FriendsGroup,
  InvitationsGroup,
  type PeopleView,
  SentGroup,
  SuggestedGroup,
  usePeopleView,
} from './people-groups';
import { PersonRow, useDrawnRows } from './person-rows';
import { type PeopleSteps, usePeopleSteps } from './use-people-steps';

/** Whom the user has to do with: friends, requests both ways, blocks, and finding somebody new. */
export function People() {
  const { session } = useSession();
  const userId = session?.user.id;
  return userId ? <PeoplePage key={userId} userId={userId} /> : <AccountPage title="Friends" />;
}

function PeoplePage({ userId }: { userId: string }) {
  const loader = useFocusData(() => fetchPeople(userId), [userId]);
  const steps = usePeopleSteps(loader.refresh);
  const view = usePeopleView();
  const [text, setText] = useState('');
  const field = useRef<TextInput>(null);
  const search = useProfileSearch(text, {
    onFail: (error, again) =>
      steps.setProblem(
        bannerProblem(error, friendErrorMessage, () => {
          steps.setProblem(null);
          again();
        }),
      ),
  });
  const people = loader.data;
  const type = (typed: string) => {
    setText(typed);
    steps.setProblem(null);
  };

  return (
    <AccountPage
      title="Friends"
      refreshControl={<AppRefreshControl refreshing={loader.refreshing} onRefresh={loader.pullToRefresh} />}
    >
      <PageProblem problem={steps.problem} />
      <Input
        ref={field}
        leading="search"
        placeholder="Find by @username"
        value={text}
        onChangeText={type}
        onClear={() => type('')}
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="off"
        returnKeyType="search"
        containerStyle={{ marginTop: space[2], marginBottom: space[5] }}
      />
      {search.nobody && (
        <Text
          variant="caption"
          color={colors.textMuted}
          aria-live="polite"
          style={{ marginBottom: space[5] }}
        >
          No match for @{search.term}
        </Text>
      )}
      {search.active && people && <InvitationsGroup people={people} steps={steps} />}
      {search.active && <SearchResults search={search} />}
      {!search.active &&
        (people ? (
          <EverybodyKnown people={people} steps={steps} view={view} onSearch={() => field.current?.focus()} />
        ) : loader.error ? (
          <OfflineNotice error={loader.error} onRetry={loader.pullToRefresh} />
        ) : (
          <SkeletonGroup count={4} />
        ))}
    </AccountPage>
  );
}

function SearchResults({ search }: { search: ReturnType<typeof useProfileSearch> }) {
  const { term, searching } = search;
  const people = search.hits ?? [];
  const count = useDrawnRows(people.length, term);
  if (searching && !people.length) return <SkeletonGroup count={3} />;
  if (!people.length) return null;
  return (
    <Group title={`Results · ${people.length}`}>
      {people.slice(0, count).map(({ id, avatar_url, city, ...named }, index) => (
        <PersonRow key={id} id={id} {...named} details={[city]} photo={avatar_url} first={index === 0} />
      ))}
    </Group>
  );
}

type EverybodyKnownProps = { people: Known; steps: PeopleSteps; view: PeopleView; onSearch: () => void };

function EverybodyKnown({ people, steps, view, onSearch }: EverybodyKnownProps) {
  const { session, members } = useSession();
  const { friends, incoming, outgoing, blocked } = people.sorted;
  const suggested = suggestFromMembers(members, people.sorted, session?.user.id ?? '');
  const areEmpty = (...lists: readonly unknown[][]) => lists.every((list) => list.length === 0);
  const noBond = areEmpty(friends, incoming, outgoing);
  return (
    <>
      {noBond && areEmpty(people.ledgerInvites) && (
        <EmptyState
          ghost="person"
          badge="+"
          title="Find your housemates"
          action={{ title: 'Search', onPress: onSearch }}
        />
      )}
      <InvitationsGroup people={people} steps={steps} />
      <FriendsGroup people={people} view={view} />
      <SentGroup people={people} steps={steps} view={view} />
      <SuggestedGroup people={people} steps={steps} suggested={suggested} />
      <BlockedGroup people={people} steps={steps} />
      <InviteToApp />
      {!(noBond && areEmpty(suggested, blocked)) && (
        <Text variant="caption" color={colors.textFaint} style={{ textAlign: 'center' }}>
          Friends can see your name, @username, and city. Nobody sees your ledgers.
        </Text>
      )}
    </>
  );
}

function InviteToApp() {
  const { profile } = useSession();
  const card = useRef<View>(null);
  const invite: ShareableInvite = {
    kind: 'app',
    from: firstNameOr(profile?.name, undefined),
    handle: profile?.username ?? undefined,
    link: JOIN_ORIGIN,
  };
  return (
    <>
      <Group>
        <ListRow
          icon={APP_ICONS.addHousemate}
          title="Invite to Hovi"
          onPress={() => void shareInvite(card, invite).catch(() => {})}
        />
      </Group>
      <InviteCardHost ref={card} invite={invite} />
    </>
  );
}
