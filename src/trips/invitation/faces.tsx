/*
 * Draws the people of a trip as a row of overlapping round faces. `FaceStack` shows a photo for
 * each known person up to a limit, and falls back on blank seats when only a count is known. Every
 * face goes through `circle`, so photos and seats have the same size and ring.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { GLYPH, MyPhoto } from '@/first-run/setup-chrome';
import { Glyph24, WHITE } from '@/first-run/story-kit';
import { FOREST, TRIP_WASH } from './looks';
import type { TicketPerson, TripTicket } from './ticket';

/**
 * The border of 2 lies inside `size`, which leaves `size - 4` for the content; `RingFace` sizes
 * its photo by that.
 */
const circle = (size: number, ring: string, fill: string): ViewStyle => ({
  width: size,
  height: size,
  alignItems: 'center',
  justifyContent: 'center',
  overflow: 'hidden',
  borderWidth: 2,
  borderRadius: size / 2,
  borderColor: ring,
  backgroundColor: fill,
});

type RingFaceProps = { person: TicketPerson; size: number; ring?: string; style?: StyleProp<ViewStyle> };

export const RingFace = ({ person, size, ring = WHITE, style }: RingFaceProps) => (
  <View style={[circle(size, ring, ring), style]}>
    <MyPhoto id={person.id} name={person.name} uri={person.avatarUrl} size={size - 4} />
  </View>
);

/** Somebody of whom nothing more is known. */
const SeatFace = ({ size, style }: { size: number; style?: StyleProp<ViewStyle> }) => (
  <View style={[circle(size, WHITE, TRIP_WASH), style]}>
    <Glyph24 d={GLYPH.person} size={Math.round(size * 0.46)} color={FOREST} />
  </View>
);

type FaceStackProps = {
  ticket: Pick<TripTicket, 'people' | 'memberCount'>;
  size: number;
  /** Before all others, and above them. */
  lead?: ReactNode;
  /**
   * Limits the photos or seats; `lead` isn't counted, and nothing shows how many were cut off.
   */
  max?: number;
};

/** Who is on the trip, one face over the next. */
export function FaceStack({ ticket: { people, memberCount }, size, lead, max = 3 }: FaceStackProps) {
  // Each face slides under or over its neighbour by 30% of its size, 9 points at 30. The first one
  // stays put unless a `lead` comes before it.
  const overlapped = (index: number): ViewStyle => ({
    marginLeft: index > 0 || lead ? -Math.round(size * 0.3) : 0,
  });
  // Seats appear only when no person is known. With a limit of 3, a count of 5 gives three seats
  // and a count of 0 still gives one, so the row is never empty unless the limit is 0.
  const seats = people.length ? 0 : Math.min(max, Math.max(1, memberCount));
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ flexDirection: 'row' }}>
      {lead && <View style={{ zIndex: 1 }}>{lead}</View>}
      {people.slice(0, max).map((person, index) => (
        <RingFace key={person.id} person={person} size={size} style={overlapped(index)} />
      ))}
      {Array.from({ length: seats }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a seat is its place
        <SeatFace key={index} size={size} style={overlapped(index)} />
      ))}
    </View>
  );
}
