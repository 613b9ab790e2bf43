import { router } from 'expo-router';
import { type ComponentProps, Fragment, type ReactNode } from 'react';
import { View } from 'react-native';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { colors, EmptyState } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';

type HousePageProps = Pick<ComponentProps<typeof AppHeader>, 'title' | 'fallback'> & {
  children: (house: GroupRecord, userId: string) => ReactNode;
};

/** A page about the user's house, under its title. */
export function HousePage({ title, fallback, children }: HousePageProps) {
  const { house, session } = useSession();
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader title={title} fallback={fallback} />
      {house && session ? (
        <Fragment key={house.id}>{children(house, session.user.id)}</Fragment>
      ) : (
        <NoHouseState />
      )}
    </View>
  );
}

/** For somebody without a house, whom an old link has led to what only a house has. */
export function NoHouseState() {
  const { loading } = useSession();
  if (loading) return null;
  return (
    <EmptyState
      ghost="page"
      badge="?"
      title="You’re not in a house"
      hint="This page belongs to a house. Start one, or join with a code from somebody who lives there."
      action={{ title: 'Start or join a house', onPress: () => router.push('/onboarding') }}
    />
  );
}
