/*
 * Loads the unanswered invitations of a house with the photos of those invited, and offers
 * resending and cancelling. Both actions clear the last problem, do their work, reload the list
 * and turn a failure into a banner with a retry. The list itself is never edited here; an answered
 * or cancelled invite disappears because the reload no longer brings it.
 */
import { useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import {
  fetchOpenInvites,
  type HouseInviteRecord,
  houseInviteErrorMessage,
  restoreHouseInvite,
  revokeHouseInvite,
  sendHouseInvites,
} from '@/core/invitations/group-invitations';
import { fetchProfilesById } from '@/core/people/profiles';
import { type BannerProblem, bannerProblem, WordedError } from '@/core/problems';
import { runUndoable } from '@/shell/confirm';
import { showToast } from '@/ui/toasts';

export type OpenInvite = HouseInviteRecord & { photo: string | null };

const NOT_RESENT = 'Couldn’t resend the invite.';

/**
 * Empty strings are passed over as well as null: a name of '' with an address gives the address.
 */
export const inviteName = ({ name, email }: Pick<HouseInviteRecord, 'name' | 'email'>) =>
  name || email || 'Someone';

/** The invitations of a house that nobody has answered, and what its admins can do about them. */
export function useOpenInvites(houseId: string) {
  const loader = useFocusData(() => fetchWithPhotos(houseId), [houseId]);
  const [problem, setProblem] = useState<BannerProblem | null>(null);
  const [resendingId, setResendingId] = useState<string | null>(null);

  async function resend(invite: OpenInvite): Promise<void> {
    // One resend at a time for the whole list, not one for each row.
    if (resendingId) return;
    setProblem(null);
    setResendingId(invite.id);
    try {
      showToast(await sendAgain(invite));
    } catch (error) {
      setProblem(bannerProblem(error, NOT_RESENT, () => void resend(invite)));
    }
    // After a failure too: it may have been answered meanwhile.
    await loader.refresh();
    // Cleared only after the reload, so the row stays busy until its data is fresh.
    setResendingId(null);
  }

  async function cancel(invite: OpenInvite): Promise<void> {
    setProblem(null);
    try {
      await runUndoable('invite.cancel', {
        ctx: { name: inviteName(invite) },
        // The reload is part of the action, so `do` settles only when the list is current. A
        // rejected revoke skips it, which is why the catch below reloads by itself.
        do: () => revokeHouseInvite(invite.id).then(loader.refresh),
        undo: () => restoreHouseInvite(invite.id).then(loader.refresh),
      });
    } catch (error) {
      setProblem(bannerProblem(error, houseInviteErrorMessage, () => void cancel(invite)));
      await loader.refresh();
    }
  }

  return {
    invites: loader.data ?? [],
    refreshing: loader.refreshing,
    reload: loader.pullToRefresh,
    problem,
    resendingId,
    resend,
    cancel,
  };
}

async function fetchWithPhotos(houseId: string): Promise<OpenInvite[]> {
  const invites = await fetchOpenInvites(houseId);
  // Invites without a `user_id` add nothing here, so they get no lookup and end up with a null
  // photo.
  const ids = invites.flatMap(({ user_id }) => user_id ?? []);
  // Photos are optional: if the lookup fails, the invites are still listed, without them.
  const people = ids.length ? await fetchProfilesById(ids).catch(() => null) : null;
  return invites.map((invite) => ({
    ...invite,
    photo: (invite.user_id && people?.get(invite.user_id)?.avatar_url) || null,
  }));
}

/** Answers what the user is told. */
async function sendAgain({ house_id, name, email }: OpenInvite): Promise<string> {
  const [result] = await sendHouseInvites(house_id, [{ name: name ?? '', email: email ?? '' }]);
  // Covers an empty answer as well as a refusal. An invite that was renewed but not emailed passes
  // this check; the lines below tell apart whether the mail went out, failed, or was held back.
  if (!result?.sent) throw new WordedError(result?.error || NOT_RESENT);
  if (result.emailed) return `Invite sent again to ${email}`;
  if (result.emailError) throw new WordedError(result.emailError);
  return 'Invite renewed — they were emailed in the last day';
}
