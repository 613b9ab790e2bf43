/*
 * Shows the spot of a trip member who has no account, and offers a claim link, a takeover of their
 * share or, to an admin, removal. TripGuest chooses what to draw from the route, the group and the
 * claim code: a fallback, a note that the spot is sorted, the menu, or the link once there is a
 * code. The code is held above both views, so the menu's first request and the link's renewal run
 * through the same mint, and storing its result is what replaces the menu by the link.
 */
import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { worded } from '@/core/error-words';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import {
  absorbPlaceholder,
  CLAIM_TTL_DAYS,
  createClaimCode,
  placeholderErrorMessage,
  removePlaceholder,
} from '@/core/groups/placeholders';
import { myRole, useGroup } from '@/core/groups/use-group';
import { joinUrl } from '@/core/invitations/join-codes';
import { notifyHouse } from '@/core/push/notify';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { SeatPhoto } from '@/house';
import { CodeStatus, InviteCardHost, type ShareableInvite, shareInvite } from '@/inviting';
import { firstNameOr } from '@/money/person-labels';
import { copyText } from '@/platform/clipboard';
import { showProblem } from '@/shell/alerts';
import { useConfirm } from '@/shell/confirm';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { goBackOr, useLeave } from '@/shell/navigation/leave';
import { Button, colors, Row, radius, Screen, SheetAction, SheetHeader, space, Text } from '@/ui';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { tripCover, tripDateLabel } from '../model/trip-rules';
import { memberName, NOBODY } from '../people';

/** The spot of somebody on the trip who has no account. */
export function TripGuest() {
  const { group: tripId, userId } = useLocalSearchParams<{ group?: string; userId?: string }>();
  const { group: trip, active, phase, error, refresh } = useGroup(tripId);
  const me = useSession().session?.user.id;
  // Stands before the early returns because hooks must run in the same order on each render. The
  // ids may still be missing here, but mint is only handed to views drawn after both were checked.
  const { code, making, mint } = useClaimCode(tripId, userId);
  if (!tripId || !userId) return <NotFoundSheet title="Spot on a trip" />;

  // Looks among the active members only, so somebody who is no longer one of them comes out as no
  // spot.
  const spot = memberOf(active, userId);
  // Has to come before the check of the spot: while the group is loading, a missing spot proves
  // nothing, and the sheet would claim that it was sorted already.
  if (!trip)
    return <GroupToCome phase={phase} error={error} refresh={refresh} title="Spot on a trip" sheet />;
  // Covers two cases: no active member has this id, or one has but their profile is no longer a
  // placeholder.
  if (!spot || !isPlaceholder(spot.profile)) {
    return (
      <Frame title="Already sorted">
        <Text color={colors.textMuted}>This spot has been claimed, taken over or removed.</Text>
      </Frame>
    );
  }
  // The spot was checked first, so a refresh that shows it claimed or removed also takes the link
  // away. Renewing passes true to mint, while the menu's first request leaves it false.
  if (code) {
    return <ClaimLink trip={trip} spot={spot} code={code} busy={making} onRenew={() => void mint(true)} />;
  }
  return (
    <SpotMenu
      trip={trip}
      spot={spot}
      isAdmin={myRole({ active }, me) === 'admin'}
      refresh={refresh}
      making={making}
      onMint={() => void mint()}
    />
  );
}

/** The code of a spot, once it has been asked for. */
function useClaimCode(tripId = '', userId = '') {
  // Null until a code was made. It lives only as long as the sheet, so opening the sheet again
  // starts at the menu.
  const [code, setCode] = useState<string | null>(null);
  const { busy: making, oneAtATime } = useOneAtATime();
  // Hands anew on to createClaimCode. Failures of the request are caught inside and shown, which
  // lets callers drop the promise with void.
  const mint = (anew = false): Promise<void> =>
    oneAtATime(async () => {
      try {
        // The state changes only after success, so a renewal that fails leaves the earlier code on
        // the screen.
        setCode((await createClaimCode(tripId, userId, anew)).code);
      } catch (error) {
        showProblem({
          title: 'Couldn’t make a claim link',
          plain: placeholderErrorMessage(error),
          ghost: 'person',
          error,
          // Repeats with the same anew, so a failed renewal is tried again as a renewal and not as
          // a first request.
          retry: () => void mint(anew),
        });
      }
    });
  return { code, making, mint };
}

const Frame = ({ title, children }: { title: string; children?: ReactNode }) => (
  <Screen fit>
    <SheetHeader title={title} onClose={() => goBackOr('/')} />
    {children}
  </Screen>
);

type Spot = { trip: GroupRecord; spot: GroupMemberRecord };

type SpotMenuProps = Spot & {
  /**
   * Decides on the Remove row alone; the claim link and the takeover are offered either way.
   */
  isAdmin: boolean;
  refresh: () => Promise<void>;
  making: boolean;
  onMint: () => void;
};

function SpotMenu({ trip, spot, isAdmin, refresh, making, onMint }: SpotMenuProps) {
  const close = useLeave('/');
  const confirm = useConfirm();
  const fullName = memberName(spot);
  const name = spot.short_name || NOBODY;

  async function absorb(): Promise<void> {
    // Handed to confirm instead of being called here, so nothing is absorbed by the press alone.
    // The notice comes after the awaited absorb, so a rejection skips it and nobody is told of a
    // takeover that failed.
    const run = async () => {
      await worded(absorbPlaceholder(trip.id, spot.user_id), placeholderErrorMessage);
      notifyHouse({ event: 'placeholder.absorbed', id: spot.user_id });
    };
    // The sheet closes only on a truthy answer from confirm; otherwise the menu stays as it was.
    if (await confirm('placeholder.absorb', { name }, { run })) close();
  }

  async function remove(): Promise<void> {
    // Lets the question show whom it is about. The const assertion keeps kind as the literal
    // 'line', where it would otherwise widen to string.
    const card = {
      kind: 'line',
      title: fullName,
      caption: 'Not on Hovi yet',
      person: { id: spot.user_id, name: fullName, imageUrl: memberPhoto(spot), placeholder: true },
    } as const;
    const run = () => worded(removePlaceholder(trip.id, spot.user_id), placeholderErrorMessage);
    if (await confirm('placeholder.remove', { name, groupType: 'trip', card }, { run })) close();
  }

  // Exactly one row is marked as last: Remove for an admin, the takeover for others. A new row at
  // the end has to take that mark over. The claim row is dimmed while a code is being made.
  return (
    <Frame title={fullName}>
      <SeatPhoto
        groupId={trip.id}
        userId={spot.user_id}
        name={fullName}
        imageUrl={memberPhoto(spot)}
        onChanged={refresh}
      />
      <Text
        variant="caption"
        color={colors.textMuted}
        style={{ textAlign: 'center', marginBottom: space[2] }}
      >
        {`${name} isn’t on Hovi.`}
      </Text>
      <View style={{ opacity: making ? 0.5 : 1 }}>
        <SheetAction icon="link-outline" title={`Send ${name} a claim link`} onPress={onMint} />
      </View>
      <SheetAction
        icon="swap-horizontal-outline"
        title="They won’t join — I’ll take their share"
        subtitle={`What ${name} paid and owes becomes yours`}
        last={!isAdmin}
        onPress={() => void absorb()}
      />
      {isAdmin && (
        <SheetAction
          last
          icon="trash-outline"
          tint={colors.negative}
          title="Remove"
          subtitle="Only while nothing is owed to or by them"
          onPress={() => void remove()}
        />
      )}
    </Frame>
  );
}

type ClaimLinkProps = Spot & { code: string; busy: boolean; onRenew: () => void };

function ClaimLink({ trip, spot, code, busy, onRenew }: ClaimLinkProps) {
  const { profile } = useSession();
  const [copied, setCopied] = useState(false);
  // Filled by the InviteCardHost at the end of the sheet and read by shareInvite, so the host has
  // to stay rendered for sharing to have a card.
  const card = useRef<View>(null);
  const name = spot.short_name || NOBODY;
  // Built anew on each render, so after a renewal the code and its link change together.
  const invite: ShareableInvite = {
    kind: 'trip-spot',
    name: trip.name,
    cover: tripCover(trip),
    dates: tripDateLabel(trip),
    from: firstNameOr(profile?.name, undefined),
    forName: name,
    code,
    link: joinUrl(code),
  };
  // The Copy button takes over what copyText resolves to: it reads "Copied" for a truthy result
  // and stays as it is when the copy is rejected. A failed or abandoned share is likewise passed
  // over without a message.
  return (
    <Frame title={`${name}’s link`}>
      <Row
        style={{
          gap: space[3],
          padding: space[3],
          paddingLeft: space[4],
          borderWidth: 1,
          borderRadius: radius.md,
          borderColor: colors.border,
          backgroundColor: colors.card,
        }}
      >
        <Text variant="title2" tabular selectable style={{ flex: 1 }}>
          {code}
        </Text>
        <Button
          small
          variant="secondary"
          title={copied ? 'Copied' : 'Copy'}
          icon={copied ? 'checkmark' : 'copy-outline'}
          onPress={() => void copyText(code).then(setCopied, () => {})}
        />
      </Row>
      <View style={{ marginTop: space[3] }}>
        <CodeStatus text={`Lasts ${CLAIM_TTL_DAYS} days`} busy={busy} onRenew={onRenew} />
      </View>
      <Button
        title="Share"
        icon="share-outline"
        onPress={() => void shareInvite(card, invite).catch(() => {})}
      />
      <InviteCardHost ref={card} invite={invite} />
    </Frame>
  );
}
