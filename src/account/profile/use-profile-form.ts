/*
 * Holds what is typed on the profile page, compares it with what is known to be saved, and sends
 * the differences. Each render derives the changes from the fields, the known profile, the saved
 * address and the username check. Saving sends the username, then name and year, then the address,
 * and notes the first two as known so that a retry skips them. Unsaved input is kept as a draft
 * until all of it has been saved.
 */
import { useState } from 'react';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { saveProfileAddress } from '@/core/people/home-address';
import { setUsername, updateProfile } from '@/core/people/profiles';
import { useUsernameCheck } from '@/core/people/use-username-check';
import { usernameChangeAvailableAt, usernameErrorMessage } from '@/core/people/usernames';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import type { ProfileRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { arrivedYearValid } from '@/onboarding';
import { showProblem } from '@/shell/alerts';
import { useLeave } from '@/shell/navigation/leave';
import { useSteady } from '@/ui/base/use-steady';
import { showToast } from '@/ui/toasts';
import { fieldsOf, type ProfileFields, profileChanges } from './profile-rules';
import { useSavedAddress } from './use-saved-address';

/** The profile's fields and their saving, in parts: whatever has been saved is not sent again when a later part fails. */
export function useProfileForm(profile: ProfileRecord) {
  const { refreshHouse } = useSession();
  const leave = useLeave('/settings');
  const draft = useSheetDraft<ProfileFields>(draftKey('profile', profile.id));
  /** As it was when the screen opened, with what has been saved since: another phone's changes are not taken back. */
  const [opened, setKnown] = useState(profile);
  // A kept draft wins over the stored values; both are read on the first render only.
  const [typed, setFields] = useState(() => draft.initial ?? fieldsOf(opened));
  // Once it has changed, perhaps on another phone, what is typed here can't be saved for a month.
  const fixed = usernameChangeAvailableAt(profile) && { username: profile.username ?? '' };
  // The locked username is laid over the known profile and over the typed fields alike, so the two
  // agree even if a draft held another one. Without a lock, the spread adds nothing.
  const known = { ...opened, ...fixed };
  const fields = { ...typed, ...fixed };
  const savedAddress = useSavedAddress(profile.id);
  const check = useUsernameCheck(fields.username, known.username);
  // Held from the first render, so the range of years and the year in the error text stay the same
  // while the screen is open, even over New Year.
  const [today] = useState(() => new Date());
  const changes = profileChanges(fields, known, savedAddress.address, check, (year) =>
    arrivedYearValid(year, today),
  );

  const [saving, setSaving] = useState(false);
  const [tried, setTried] = useState(false);
  const [problem, setProblem] = useState<BannerProblem | null>(null);

  const stored = fieldsOf(known);
  // Compares the text itself, not changes.any: an emptied username is nothing to save, yet it is
  // still input that the draft should keep.
  const untouched =
    changes.name === stored.name.trim() &&
    fields.username.trim() === stored.username &&
    fields.arrived.trim() === stored.arrived &&
    !changes.address;
  // Takes the address from changes, so picking the saved address again is not kept as something
  // new.
  useKeepDraft(draft, { ...fields, address: changes.address }, untouched);

  // Moves a saved part into the known profile. The next render then finds no difference there,
  // which is how a retry comes to send just the rest.
  const noteSaved = (saved: Partial<ProfileRecord>) => setKnown((before) => ({ ...before, ...saved }));

  async function sendUsername(username: string): Promise<void> {
    await setUsername(username);
    noteSaved({ username });
  }

  async function sendCard(): Promise<void> {
    // Holds only what differs. Emptying a stored 1985 gives { arrived_year: null }, which clears
    // the year, while an unchanged name is left out.
    const card = {
      ...(changes.name !== known.name && { name: changes.name }),
      ...(changes.year !== (known.arrived_year ?? null) && { arrived_year: changes.year }),
    };
    if (!Object.keys(card).length) return;
    await updateProfile(profile.id, card);
    noteSaved(card);
  }

  // Stops at the first failure and answers false, with the problem already shown. The address goes
  // last and needs no note, as no later step in here can fail after it.
  async function saveChanges(): Promise<boolean> {
    const fail = (error: unknown, words: Parameters<typeof bannerProblem>[1]) => {
      setProblem(bannerProblem(error, words, () => void save()));
      return false;
    };
    try {
      if (changes.username) await sendUsername(changes.username);
    } catch (error) {
      return fail(error, usernameErrorMessage);
    }
    try {
      await sendCard();
    } catch (error) {
      return fail(error, 'Couldn’t save your profile.');
    }
    try {
      if (changes.address) await saveProfileAddress(profile.id, changes.address);
    } catch (error) {
      showProblem({ title: 'Couldn’t save your address', ghost: 'person', error, retry: () => void save() });
      return false;
    }
    return true;
  }

  /** Answers the field that must be put right first. */
  const save = useSteady(async (): Promise<'name' | 'username' | 'arrived' | null> => {
    if (saving) return null;
    if (!changes.any) {
      leave();
      return null;
    }
    // The checks follow the order of the fields on the page, so the focus goes to the topmost
    // wrong one.
    if (!changes.nameOk || !changes.usernameOk || !changes.yearOk) {
      setTried(true);
      if (!changes.nameOk) return 'name';
      return changes.usernameOk ? 'arrived' : 'username';
    }
    setSaving(true);
    setProblem(null);
    // The draft is given up only after every part went through; after a failure it stays, and the
    // form becomes usable again.
    if (await saveChanges()) {
      await refreshHouse();
      draft.commit();
      showToast('Profile saved');
      leave();
    }
    setSaving(false);
    return null;
  });

  return {
    fields,
    change: (some: Partial<ProfileFields>) => setFields((all) => ({ ...all, ...some })),
    check,
    changes,
    savedAddress,
    thisYear: today.getFullYear(),
    /** Saving was tried: what is missing may now be said. */
    tried,
    saving,
    save,
    problem,
    setProblem,
    draftRestored: draft.restored,
    // Goes back to the known values, including what has been saved since opening, and drops a
    // picked address.
    clearDraft(): void {
      draft.clear();
      setFields(stored);
    },
  };
}

export type ProfileForm = ReturnType<typeof useProfileForm>;
