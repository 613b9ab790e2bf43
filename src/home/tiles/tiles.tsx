/*
 * Builds the shortcuts of the start page as plain data and draws them in titled groups. House
 * tiles need a house and pass through its feature switches, while personal tiles depend on launch
 * flags. Live state such as counts, absence and a running trip changes the badge or tone of a
 * tile, not its place. Pressing a tile goes to its link, in one of two ways depending on whether
 * the target is marked as a section.
 */
import { type Href, router } from 'expo-router';
import { type ComponentProps, Fragment } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { isFeatureOn } from '@/core/flags/house-features';
import { SPLIT_BILLS_LAUNCHED, TRAVEL_LAUNCHED } from '@/core/flags/launch';
import type { GroupRecord } from '@/core/records';
import { railBadge } from '@/shell/tabs/rail-rules';
import { colors, space, Text } from '@/ui';
import { glide } from '@/ui/base/glide';
import { APP_ICONS } from '@/ui/icons/app-icons';
import { ActionTile } from './action-tile';

/**
 * A tile carries a link in place of a handler; the handler is made from it when the tile is drawn.
 */
type Tile = Omit<ComponentProps<typeof ActionTile>, 'onPress'> & {
  href: Href;
  /** A tab, or a screen that may be open already. */
  section?: true;
};

type TilesProps = {
  house: GroupRecord | null;
  openShopping: number;
  liveAlerts: number;
  isAway: boolean;
  onTrip: boolean;
};

/** What people come to do. */
export function Tiles({ house, ...state }: TilesProps) {
  // Without a house the personal group stands alone and comes first, so it gets no space above its
  // title.
  const groups = [
    ...(house ? [{ title: 'HOUSE', tiles: houseTiles(house, state) }] : []),
    { title: 'PERSONAL', tiles: personalTiles(state) },
  ];
  // The negative margin takes back the side padding of the tiles, so the row reaches as far as the
  // title. Labels serve as keys, so they must differ within a group.
  return (
    <Animated.View layout={glide}>
      {groups.map(({ title, tiles }, index) => (
        <Fragment key={title}>
          <Text
            variant="micro"
            color={colors.textMuted}
            accessibilityRole="header"
            style={{ marginTop: index ? space[4] : 0, marginBottom: space[3] }}
          >
            {title}
          </Text>
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -space[1] }}>
            {tiles.map(({ href, section, ...tile }) => (
              <ActionTile
                key={tile.label}
                {...tile}
                onPress={() => (section ? router.navigate(href) : router.push(href))}
              />
            ))}
          </View>
        </Fragment>
      ))}
    </Animated.View>
  );
}

type State = Omit<TilesProps, 'house'>;

function houseTiles(house: GroupRecord, { openShopping, liveAlerts, isAway }: State): Tile[] {
  // The order here is the order on the screen. A tile with a feature shows just when that is
  // switched on for the house; one without always shows. An undefined tone falls back to the
  // tile's default, 'outline'.
  const tiles: (Tile & { feature?: string })[] = [
    { label: 'Scan receipt', icon: 'scan-receipt', href: '/scan-receipt', tone: 'coral' },
    { label: 'Add expense', icon: 'add-expense', href: '/add-expense' },
    { label: 'Activity', icon: 'activity', href: '/activity', section: true },
    { label: 'Settle up', icon: 'settle-up', href: '/settle', section: true },
    {
      label: 'Time away',
      ionicon: APP_ICONS.presence,
      href: '/presence',
      tone: isAway ? 'coral' : undefined,
    },
    { label: 'Members', ionicon: APP_ICONS.members, href: '/housemates' },
    { label: 'Roster', icon: 'roster', href: '/roster', section: true, feature: 'rosters' },
    {
      label: 'Shopping',
      icon: 'shopping',
      href: '/shopping',
      badge: railBadge(openShopping),
      feature: 'shopping',
    },
    {
      label: 'House alerts',
      icon: 'house-alert',
      href: '/alerts',
      badge: railBadge(liveAlerts),
      feature: 'alerts',
    },
  ];
  // Takes the feature key off while filtering, so it doesn't reach the tile component with the
  // other props.
  return tiles.flatMap(({ feature, ...tile }) => (!feature || isFeatureOn(house, feature) ? [tile] : []));
}

function personalTiles({ onTrip }: State): Tile[] {
  // A feature that isn't launched adds an empty list, so its tile leaves no gap. With both flags
  // off, the IOU and friends tiles remain.
  return [
    ...(SPLIT_BILLS_LAUNCHED
      ? [{ label: 'Split a bill', icon: 'split-equally', href: '/new-split' } satisfies Tile]
      : []),
    { label: 'Log an IOU', ionicon: 'swap-horizontal-outline', href: '/personal-entry' },
    ...(TRAVEL_LAUNCHED
      ? [
          {
            label: 'Trips',
            ionicon: 'airplane-outline',
            href: '/travel',
            tone: onTrip ? 'coral' : 'outline',
          } satisfies Tile,
        ]
      : []),
    { label: 'Friends', ionicon: APP_ICONS.friends, href: '/people' },
  ];
}
