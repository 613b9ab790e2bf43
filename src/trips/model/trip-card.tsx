/*
 * Draws a trip as one pressable row: its cover on a tinted square, its name, place and dates, an
 * optional summary and a chevron. The phase is worked out from the trip at each render and goes
 * into the spoken label only, so the card shows no text for it. The square is a component of its
 * own and is exported, so it can stand outside a card too.
 */
import { View } from 'react-native';
import type { GroupRecord } from '@/core/records';
import { colors, iconSize, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { TripCover } from '@/ui/icons/trip-cover';
import { phaseLabel, tripPhase, tripPlaceAndDates } from './trip-rules';

type TripCardProps = {
  trip: GroupRecord;
  /** A line of its own, such as the day that it is. */
  summary?: string;
  onPress: () => void;
  /**
   * Tighter gaps, a smaller tile and no margin below, so compact cards touch unless their parent
   * spaces them.
   */
  compact?: boolean;
};

/** One trip in a list. */
export function TripCard({ trip, summary, onPress, compact = false }: TripCardProps) {
  // The drawing takes half of the tile: 20 of 40, or 26 of 52.
  const tile = compact ? 40 : 52;
  return (
    <Press
      label={[trip.name, phaseLabel(tripPhase(trip)), summary].filter(Boolean).join(', ')}
      onPress={onPress}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: compact ? space[3] : space[4],
        paddingVertical: space[3],
        paddingHorizontal: compact ? space[3] : space[4],
        marginBottom: compact ? 0 : space[3],
        borderRadius: radius.md,
        borderWidth: 1,
        borderColor: colors.border,
        backgroundColor: colors.card,
      }}
      pressedStyle={{ opacity: 0.75 }}
    >
      <CoverTile cover={trip.settings.cover} size={tile} />
      <View style={{ flex: 1, minWidth: 0 }}>
        <Text variant="title3" numberOfLines={nameLines()}>
          {trip.name}
        </Text>
        <Line text={tripPlaceAndDates(trip)} />
        <Line text={summary} />
      </View>
      <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
    </Press>
  );
}

/** A trip's cover on a square of its own. */
export const CoverTile = ({ cover, size = 52 }: { cover: string | null | undefined; size?: number }) => (
  <View
    style={{
      width: size,
      height: size,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: radius.sm,
      backgroundColor: colors.tripWash,
    }}
  >
    <TripCover cover={cover} size={size / 2} color={colors.tripDeep} />
  </View>
);

/**
 * Undefined and '' both draw nothing, so a trip without place or dates leaves no empty line with
 * its margin.
 */
const Line = ({ text }: { text?: string }) =>
  text ? (
    <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()} style={{ marginTop: 2 }}>
      {text}
    </Text>
  ) : null;
