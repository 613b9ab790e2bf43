/*
 * Shows the menu of a placeholder member: change the photo, make a code with which somebody can
 * claim the spot, or remove the member. A code that has been made is kept in state, and its
 * presence alone switches the sheet from the menu to the code view, where it can be renewed and
 * shared. A failure to make one appears as a banner in whichever view is open. Removal goes
 * through the confirm dialog, then refreshes the house and closes the sheet.
 */
import { router } from 'expo-router';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { worded } from '@/core/error-words';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName } from '@/core/groups/people';
import {
  CLAIM_TTL_DAYS,
  createClaimCode,
  placeholderErrorMessage,
  removePlaceholder,
} from '@/core/groups/placeholders';
import { joinUrl } from '@/core/invitations/join-codes';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { CodeCard, CodeStatus, InviteCardHost, type ShareableInvite, shareInvite } from '@/inviting';
import { firstNameOr } from '@/money/person-labels';
import { useConfirm } from '@/shell/confirm';
import { useLeave } from '@/shell/navigation/leave';
import { Button, colors, Screen, SheetAction, SheetHeader, space, Text } from '@/ui';
import { RetryBanner } from '@/ui/states';
import type { MenuProps } from './member-words';
import { SeatPhoto } from './seat-photo';

/** The menu of a spot that waits for somebody. */
export function PlaceholderMenu({ house, member, firstName: name, card }: MenuProps) {
  const { refreshHouse } = useSession();
  const confirm = useConfirm();
  const leave = useLeave('/housemates');
  // Null means the menu is shown. Nothing sets it back to null, so the code view stays until the
  // sheet closes.
  const [code, setCode] = useState<string | null>(null);
  const [minting, setMinting] = useState(false);
  const [problem, setProblem] = useState<BannerProblem | null>(null);

  // The menu asks with `anew` false and the renew control with true. The flag goes on to
  // `createClaimCode`, and a retry repeats it, so a failed renewal is tried again as a renewal.
  async function mintClaimCode(anew = false): Promise<void> {
    if (minting) return;
    setMinting(true);
    setProblem(null);
    try {
      // State changes only once the call has succeeded. If a renewal fails, the earlier code stays
      // on screen under the banner.
      setCode((await createClaimCode(house.id, member.user_id, anew)).code);
    } catch (error) {
      // The retry keeps the `minting` of the render it was made in, which was false, so the guard
      // at the top doesn't block it.
      setProblem(bannerProblem(error, placeholderErrorMessage, () => void mintClaimCode(anew)));
    }
    setMinting(false);
  }

  // The removal itself is handed to `confirm` as `run`; nothing below it happens unless `confirm`
  // answers yes. The house is refreshed before leaving, so the list that the user returns to is up
  // to date.
  async function confirmPlaceholderRemoval(): Promise<void> {
    const run = () => worded(removePlaceholder(house.id, member.user_id), placeholderErrorMessage);
    if (!(await confirm('placeholder.remove', { name, groupType: 'house', card }, { run }))) return;
    await refreshHouse();
    leave();
  }

  if (code) {
    return (
      <Screen fit>
        <SheetHeader title={`${name}’s code`} onClose={router.back} />
        {problem && <RetryBanner message={problem.message} onRetry={problem.retry} />}
        <ClaimCode
          code={code}
          name={name}
          houseName={house.name}
          busy={minting}
          onRenew={() => void mintClaimCode(true)}
        />
      </Screen>
    );
  }
  return (
    <Screen fit>
      <SheetHeader title={name} onClose={router.back} />
      {problem && <RetryBanner message={problem.message} onRetry={problem.retry} />}
      <SeatPhoto
        groupId={house.id}
        userId={member.user_id}
        name={housemateName(member)}
        imageUrl={memberPhoto(member)}
        onChanged={refreshHouse}
      />
      <View style={{ opacity: minting ? 0.5 : 1 }}>
        <SheetAction
          icon="key-outline"
          title="Invite them to claim this spot"
          onPress={() => void mintClaimCode()}
        />
      </View>
      <SheetAction
        icon="trash-outline"
        tint={colors.negative}
        title="Remove"
        subtitle="Their balance must be zero first"
        last
        onPress={() => void confirmPlaceholderRemoval()}
      />
    </Screen>
  );
}

type ClaimCodeProps = {
  code: string;
  name: string;
  houseName: string;
  busy: boolean;
  onRenew: () => void;
};

/** The code that hands the spot over, and the ways to pass it on. */
function ClaimCode({ code, name, houseName, busy, onRenew }: ClaimCodeProps) {
  const { profile } = useSession();
  const cardRef = useRef<View>(null);
  const invite: ShareableInvite = {
    kind: 'house-spot',
    name: houseName,
    from: firstNameOr(profile?.name, undefined),
    forName: name,
    code,
    link: joinUrl(code),
  };
  // A rejected share is swallowed on purpose: the code stays on screen and the button can be
  // pressed again.
  const shareClaim = () => void shareInvite(cardRef, invite).catch(() => {});
  // The code is also the key of its card, so a renewed code mounts a new card instead of updating
  // the old one. `InviteCardHost` holds the ref that `shareClaim` passes on, so it has to be
  // rendered along with the button.
  return (
    <>
      <CodeCard key={code} code={code} />
      <CodeStatus text={`Code lasts ${CLAIM_TTL_DAYS} days`} busy={busy} onRenew={onRenew} />
      <Button title="Share" icon="share-outline" onPress={shareClaim} style={{ marginBottom: space[4] }} />
      <Text variant="caption" color={colors.textMuted}>
        {`Whoever enters this takes over ${name}’s spot — what they paid and what they owe becomes theirs. A new code retires this one.`}
      </Text>
      <InviteCardHost ref={cardRef} invite={invite} />
    </>
  );
}
