import { router } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { addressFromHouse, formatAddress, hasAddress } from '@/core/address';
import { useFocusData } from '@/core/data/use-focus-data';
import { isAdminOf } from '@/core/groups/find-member';
import type { GroupRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { plural } from '@/money/text';
import { RAIL_BOTTOM_INSET, SectionPage, SectionSheet } from '@/shell/tabs/section-page';
import { colors, Group, HoviIconTile, IconTile, ListRow, PAGE_PAD, space } from '@/ui';
import { APP_ICONS } from '@/ui/icons/app-icons';
import { HouseRefreshControl, HouseRefreshIndicator, RetryBanner } from '@/ui/states';
import { LeaveHouseRow } from '../leaving/leave-house-row';
import { GroupNoteCard } from '../note/group-note-card';
import { ExpenseModeSheet, expenseModeTitle } from './expense-mode-sheet';
import { HouseHead } from './house-head';
import { MapLayer } from './map-layer';
import { useExpenseMode } from './use-expense-mode';

const REFETCH_MS = 5000;

/** The house on its map, what its members agreed on, and the way to all of its own screens. */
export function HouseTab() {
  const { house, session } = useSession();
  return house && session && <HouseContent key={house.id} house={house} userId={session.user.id} />;
}

function HouseContent({ house, userId }: { house: GroupRecord; userId: string }) {
  const active = useActiveMembers();
  const isAdmin = isAdminOf(active, userId);
  const { refreshing, pullToRefresh } = useFreshHouse(house.id, userId);
  const expenses = useExpenseMode(house, isAdmin);
  const [choosing, setChoosing] = useState(false);

  const scrollY = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  });
  const people = plural(active.length, 'person', 'people');

  return (
    <SectionPage routeName="house">
      <MapLayer house={house} scrollY={scrollY} />
      <Animated.ScrollView
        onScroll={onScroll}
        scrollEventThrottle={16}
        refreshControl={<HouseRefreshControl refreshing={refreshing} onRefresh={pullToRefresh} />}
        contentContainerStyle={{ flexGrow: 1 }}
      >
        <HouseHead house={house} members={active} scrollY={scrollY} />
        <SectionSheet color={colors.sunk} style={{ paddingHorizontal: PAGE_PAD, paddingTop: PAGE_PAD }}>
          <GroupNoteCard
            group={house}
            members={active}
            onEdit={() => router.push({ pathname: '/group-note', params: { group: house.id } })}
          />
          {expenses.failure && (
            <RetryBanner
              message={expenses.failure.message}
              onRetry={expenses.failure.retry}
              style={{ marginBottom: space[6] }}
            />
          )}
          <Group title="Housemates">
            <ListRow
              lead={<IconTile icon={APP_ICONS.members} />}
              title="Members"
              caption={`${people} · roles and pending invites`}
              onPress={() => router.push('/housemates')}
            />
            <ListRow
              lead={<HoviIconTile icon="add-housemate" />}
              title="Invite housemates"
              caption="Share a link or add by @username"
              onPress={() => router.push('/invite')}
            />
          </Group>
          <Group title="Money rules">
            <ListRow
              icon="create-outline"
              title="Editing others’ expenses"
              value={expenseModeTitle(expenses.mode)}
              onPress={() => setChoosing(true)}
            />
            <ListRow
              icon={APP_ICONS.presence}
              title="Away from home"
              caption="Used for pro-rated bills"
              onPress={() => router.push('/presence')}
            />
          </Group>
          {isAdmin && <AdminGroup house={house} />}
          <Group clip>
            <LeaveHouseRow first />
          </Group>
          <View style={{ height: RAIL_BOTTOM_INSET }} />
        </SectionSheet>
      </Animated.ScrollView>
      {/* Above the suburb, which stands highest while the house has no place on the map. */}
      <HouseRefreshIndicator refreshing={refreshing} top={0} />
      <ExpenseModeSheet
        visible={choosing}
        mode={expenses.mode}
        canChange={isAdmin}
        onClose={() => setChoosing(false)}
        onChoose={(mode) => {
          setChoosing(false);
          expenses.chooseMode(mode);
        }}
      />
    </SectionPage>
  );
}

function AdminGroup({ house }: { house: GroupRecord }) {
  const address = addressFromHouse(house);
  return (
    <Group title="Manage · admin">
      <ListRow
        icon={APP_ICONS.house}
        title="Name & address"
        caption={hasAddress(address) ? formatAddress(address) : 'Address not set'}
        onPress={() => router.push('/house-address')}
      />
      <ListRow
        icon={APP_ICONS.features}
        title="House features"
        caption="Turn shopping, alerts and roster on or off"
        onPress={() => router.push('/features')}
      />
    </Group>
  );
}

/** Keeps the session's house fresh while the tab is looked at; the page draws from the session. */
function useFreshHouse(houseId: string, userId: string) {
  const { refreshHouse } = useSession();
  return useFocusData(
    async () => {
      await refreshHouse();
      return null;
    },
    [houseId, userId],
    { cacheKey: `house-refresh:${userId}:${houseId}`, minRefetchMs: REFETCH_MS },
  );
}
