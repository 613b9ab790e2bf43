import { usernameErrorMessage } from '@/core/people/usernames';
import { attempt, type FlowEffects } from '@/first-run/flow';
import { providerPhotoReadable } from '@/platform/provider-photo';
import type { ProfileItem, ProfileStepForm } from './use-profile-step';

type SaveFailure = { title: string; plain?: string; error: unknown };

/**
 * Writes what differs from the stored profile, one thing after another, and stops at the first failure. What an
 * earlier try has saved is not written again.
 */
export async function saveProfile(
  form: ProfileStepForm,
  effects: FlowEffects,
  { forTrip }: { forTrip: boolean },
): Promise<SaveFailure | null> {
  const { user, nameToSave, username, year, address } = form;
  const { userId, profile, googlePhoto } = user;
  const writes: { item: ProfileItem; write: (() => Promise<unknown>) | null | false; title: string }[] = [
    {
      item: 'name',
      write:
        nameToSave !== (profile?.name?.trim() ?? '') &&
        (() => effects.saveName({ userId, name: nameToSave })),
      title: 'Couldn’t save your name',
    },
    {
      item: 'username',
      write:
        !(form.check.verdict === 'current' && profile?.username_chosen) &&
        (() => effects.saveUsername(username)),
      title: 'Couldn’t save your username',
    },
    {
      item: 'year',
      write:
        !forTrip &&
        year !== null &&
        year !== (profile?.arrived_year ?? null) &&
        (() => effects.saveArrivedYear({ userId, year })),
      title: 'Couldn’t save your year',
    },
    {
      item: 'photo',
      write: !form.photo && googlePhoto !== null && (() => effects.copyPhoto({ userId, url: googlePhoto })),
      title: 'Couldn’t save your photo',
    },
    {
      item: 'address',
      write:
        form.asksAddress &&
        address &&
        (() => effects.saveAddress({ userId, address, placeId: address.placeId })),
      title: 'Couldn’t save your address',
    },
  ];
  for (const { item, write, title } of writes) {
    if (!write || form.saved.has(item)) continue;
    const result = await attempt(write);
    // Somebody can do without a photo, but not without an account.
    const dispensable = item === 'photo' && !providerPhotoReadable;
    if (!result.ok && !dispensable) {
      const plain = item === 'username' ? usernameErrorMessage(result.error) : undefined;
      return { title, plain, error: result.error };
    }
    form.saved.add(item);
  }
  return null;
}
