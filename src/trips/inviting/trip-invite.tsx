/*
 * Brings people onto a trip by way of the friends screen, or by a code that can be shared as a
 * link or shown as a QR square. TripInvite loads the group and passes it down with its refresh;
 * TripCode works out from it, on each render, whether the code is live and what the shared card
 * says. A renewed code is not kept in local state: it arrives with the refreshed group, through
 * the same props. The sheet is usable before the group is there, with dots in place of the code.
 */
import { type Href, router, useLocalSearchParams } from 'expo-router';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useGroup } from '@/core/groups/use-group';
import { inviteExpired, inviteExpiresIn, joinUrl } from '@/core/invitations/join-codes';
import { rotateInviteCode } from '@/core/invitations/joining';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { InviteCardHost, QRCode, type ShareableInvite, shareInvite } from '@/inviting';
import { firstNameOr } from '@/money/person-labels';
import { showProblem } from '@/shell/alerts';
import { afterClosing, goBackOr } from '@/shell/navigation/leave';
import {
  Button,
  Card,
  colors,
  OfflineNotice,
  Row,
  radius,
  Screen,
  SheetAction,
  SheetHeader,
  space,
  Text,
} from '@/ui';
import { mayInvite, tripCover, tripDateLabel } from '../model/trip-rules';

const close = () => goBackOr('/');

/** The sheet that brings people onto a trip. */
export function TripInvite() {
  const { group: tripId } = useLocalSearchParams<{ group?: string }>();
  const { group: trip, phase, error, refresh } = useGroup(tripId);
  const userId = useSession().session?.user.id;
  // Comes after the hooks, whose order must not change between renders. Below it tripId is a
  // string, as the route parameters need.
  if (!tripId) return null;
  // The push is given to afterClosing as a callback, so that the next screen follows the closing
  // of this sheet instead of being opened on top of it.
  const goOn = (path: Href) => afterClosing(() => router.push(path));
  // Counts as allowed while the trip is loading, so an organiser doesn't see the refusal first.
  // Once the trip is there, mayInvite decides, and the actions may still give way to the refusal.
  const allowed = !trip || mayInvite(trip, userId);

  return (
    <Screen fit>
      <SheetHeader title="Invite to the trip" onClose={close} />
      {phase === 'offline' && (
        <OfflineNotice error={error} onRetry={refresh} style={{ marginBottom: space[2] }} />
      )}
      {allowed ? (
        <>
          <SheetAction
            icon="people-outline"
            title="From your friends"
            onPress={() => goOn({ pathname: '/invite-friends', params: { group: tripId } })}
          />
          <SheetAction
            last
            icon="at-outline"
            title="Find by @username"
            onPress={() => goOn({ pathname: '/invite-friends', params: { group: tripId, find: '1' } })}
          />
          <TripCode trip={trip} refresh={refresh} />
        </>
      ) : (
        <Text>Only the organiser can invite people to this trip.</Text>
      )}
    </Screen>
  );
}

/** The trip's code, to be shared or shown as a square. */
function TripCode({ trip, refresh }: { trip: GroupRecord | null; refresh: () => Promise<void> }) {
  const { profile } = useSession();
  // Remembers the wish, not whether a square can be drawn. It outlasts an expired code, so the
  // square comes back by itself after a renewal.
  const [squareShown, setSquareShown] = useState(false);
  const card = useRef<View>(null);
  // Together with live this gives three cases: both are false while the trip is loading, and
  // afterwards exactly one is true. A plain "not live" would therefore mix up loading with
  // expired.
  const expired = trip !== null && inviteExpired(trip);
  const live = trip !== null && !expired;
  const code = trip?.invite_code ?? '';
  // Null unless the code is live, so neither the card nor the square can carry an expired one. The
  // main button also goes by it: with an invite it shares, without one it renews.
  const invite: ShareableInvite | null = live
    ? {
        kind: 'trip',
        name: trip.name,
        cover: tripCover(trip),
        dates: tripDateLabel(trip),
        from: firstNameOr(profile?.name, undefined),
        code,
        link: joinUrl(code),
      }
    : null;

  // The order matters: refresh must follow the rotation, or it would bring back the old code. A
  // failure in either step ends in the same message, and its retry starts again with the rotation.
  async function renew(): Promise<void> {
    if (!trip) return;
    try {
      await rotateInviteCode(trip.id);
      await refresh();
    } catch (error) {
      showProblem({
        title: 'Couldn’t get a new code',
        ghost: 'page',
        error,
        retry: () => void renew(),
      });
    }
  }

  // The main button is disabled without a trip, so its way to renew is open only for an expired
  // code. The square needs both the wish and an invite, and vanishes once a render finds the code
  // expired. The caption follows the same three cases: loading, expired, or the time that is left.
  return (
    <>
      <Text variant="micro" color={colors.textMuted} style={{ marginTop: space[4], marginBottom: space[2] }}>
        Share a link or code
      </Text>
      <Row
        style={{
          // Large letters keep their size; the buttons go below.
          flexWrap: 'wrap',
          gap: space[2],
          paddingVertical: space[2],
          paddingRight: space[2],
          paddingLeft: space[4],
          borderRadius: radius.sm,
          backgroundColor: colors.sunk,
        }}
      >
        <Text
          variant="title2"
          tabular
          selectable={live}
          numberOfLines={1}
          adjustsFontSizeToFit
          color={live ? colors.text : colors.textFaint}
          style={{ flexGrow: 1, maxWidth: '100%' }}
        >
          {trip ? code : '······'}
        </Text>
        <Button
          small
          title={expired ? 'New code' : 'Share'}
          icon={expired ? undefined : 'share-outline'}
          disabled={!trip}
          onPress={() => (invite ? void shareInvite(card, invite).catch(() => {}) : void renew())}
          style={{ paddingHorizontal: space[4] }}
        />
        <Button
          small
          iconOnly
          variant="secondary"
          title="Show code as a square"
          icon="qr-code-outline"
          selected={squareShown}
          disabled={!live}
          onPress={() => setSquareShown(!squareShown)}
        />
      </Row>
      <Text
        variant="caption"
        color={expired ? colors.negative : colors.textMuted}
        aria-live="polite"
        style={{ marginTop: space[2] }}
      >
        {!trip
          ? 'Getting the code…'
          : expired
            ? 'This code has expired — get a new one.'
            : `Expires in ${inviteExpiresIn(trip)}.`}
      </Text>
      {squareShown && invite && (
        <Card pad="compact" style={{ alignItems: 'center', marginTop: space[3], marginBottom: 0 }}>
          <View accessible accessibilityRole="image" accessibilityLabel="Trip QR code">
            <QRCode value={invite.link} size={168} />
          </View>
        </Card>
      )}
      {invite && <InviteCardHost ref={card} invite={invite} />}
    </>
  );
}
