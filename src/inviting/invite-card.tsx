/*
 * Lays an invitation out as a card of fixed size that can be captured as a picture.
 * `InviteCardHost` mounts it beyond the left edge of the screen, out of reach of touches and
 * screen readers, and hands its `ref` on to the card's outer view, so that the capture takes the
 * card and not the host. The host has to be mounted before the invitation is shared. Whether it is
 * for a trip decides colors and cover, and details the invitation lacks leave no gap.
 */
import type { Ref } from 'react';
import { StyleSheet, View } from 'react-native';
import { BrandMark, colors, radius, space, Text, TightText, type } from '@/ui';
import { TripCover } from '@/ui/icons/trip-cover';
import { inviteEmoji, isForTrip, type ShareableInvite } from './invite';

/**
 * Fixed and not taken from the window, so the picture keeps its proportions of 4 to 5 on any
 * screen.
 */
const INVITE_CARD_WIDTH = 360;
const INVITE_CARD_HEIGHT = 450;

/**
 * Keyed by all kinds, so a new kind does not compile until it has a label.
 */
const LABELS: Record<ShareableInvite['kind'], string> = {
  house: 'House invite',
  trip: 'Trip invite',
  'house-spot': 'Your spot',
  'trip-spot': 'Your spot',
  friend: 'Split invite',
  app: 'Invite',
};

/**
 * A friend's invitation is titled by who sends it, and `name` is ignored for `friend` and `app`. A
 * house called Maple gives "Maple"; with a missing or empty name it gives "Hovi".
 */
function titleOf({ kind, name, from }: ShareableInvite): string {
  if (kind === 'friend') return from ? `Split with ${from}` : 'Split on Hovi';
  return (kind !== 'app' && name) || 'Hovi';
}

type CardProps = { invite: ShareableInvite; ref?: Ref<View> };

/** The picture that goes out with an invitation. */
function InviteCard({ invite, ref }: CardProps) {
  // True for `trip-spot` as well: the colors follow the group, while the label at the top follows
  // the exact kind.
  const trip = isForTrip(invite);
  // Colors the label at the top and also fills the box behind the code. `codeInk` is written on
  // that fill, so the two have to change together.
  const tint = trip ? colors.tripWash : colors.accent;
  const codeInk = trip ? colors.tripDeep : colors.onAccent;
  // Lines without a value drop out, be it undefined, empty or `false`. "From" is left out for a
  // friend, whose title already names the sender. A spot for Jack T. from Ana without a handle
  // keeps two lines, "For" and "From".
  const labelled = [
    ['For', invite.forName],
    ['From', invite.kind !== 'friend' && invite.from],
    ['Find me', invite.handle && `@${invite.handle}`],
  ].filter((line): line is [string, string] => Boolean(line[1]));
  return (
    <View
      ref={ref}
      // A view that draws nothing of its own would be flattened away, and could not be captured.
      collapsable={false}
      style={[styles.card, { backgroundColor: trip ? colors.tripDeep : colors.navy }]}
    >
      <TightText>
        <View style={styles.top}>
          <BrandMark size={28} onDark />
          <Text variant="micro" color={tint}>
            {LABELS[invite.kind]}
          </Text>
        </View>
        <View>
          {trip ? (
            <TripCover cover={invite.cover} size={type.display.lineHeight} color={colors.onNavy} />
          ) : (
            <Text variant="display" color={colors.onNavy}>
              {inviteEmoji(invite)}
            </Text>
          )}
          <Text variant="title1" color={colors.onNavy} numberOfLines={2} style={{ marginTop: space[2] }}>
            {titleOf(invite)}
          </Text>
          {invite.dates && (
            <Text variant="caption" color={colors.onNavyMuted} style={{ marginTop: space[1] }}>
              {invite.dates}
            </Text>
          )}
          <View style={{ marginTop: space[4], gap: space[1] }}>
            {labelled.map(([label, value]) => (
              <Label key={label} label={label} value={value} wide={Boolean(invite.handle)} />
            ))}
          </View>
        </View>
        <View>
          {invite.code && (
            <View style={[styles.code, { backgroundColor: tint }]}>
              <Text variant="micro" color={codeInk}>
                Code
              </Text>
              <Text variant="display" tabular numberOfLines={1} color={codeInk}>
                {invite.code}
              </Text>
            </View>
          )}
          <Text variant="caption" color={colors.onNavyMuted} numberOfLines={1}>
            {invite.link.replace(/^https?:\/\//, '')}
          </Text>
        </View>
      </TightText>
    </View>
  );
}

/** `wide` has room for the longest label, so that all values of a card stand in one line. */
const Label = ({ label, value, wide }: { label: string; value: string; wide: boolean }) => (
  <View style={styles.label}>
    <Text variant="micro" color={colors.onNavyMuted} style={{ minWidth: wide ? 56 : 40 }}>
      {label}
    </Text>
    <Text variant="bodyStrong" color={colors.onNavy} numberOfLines={1} style={{ flex: 1 }}>
      {value}
    </Text>
  </View>
);

/** Keeps the card drawn where nobody sees it, ready to be captured when the invitation is shared. */
export const InviteCardHost = ({ invite, ref }: CardProps) => (
  <View aria-hidden importantForAccessibility="no-hide-descendants" pointerEvents="none" style={styles.host}>
    <InviteCard ref={ref} invite={invite} />
  </View>
);

/**
 * With `left` at -1000 and a width of 360 the card ends at -640, wholly off the screen but still
 * laid out and drawn.
 */
const styles = StyleSheet.create({
  card: {
    width: INVITE_CARD_WIDTH,
    height: INVITE_CARD_HEIGHT,
    padding: space[6],
    justifyContent: 'space-between',
  },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  label: { flexDirection: 'row', alignItems: 'center', gap: space[2] },
  code: {
    borderRadius: radius.md,
    paddingVertical: space[3],
    paddingHorizontal: space[4],
    marginBottom: space[3],
  },
  host: { position: 'absolute', top: 0, left: -1000 },
});
