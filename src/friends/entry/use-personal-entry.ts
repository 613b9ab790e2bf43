/*
 * Takes an IOU or payment from choosing the person to a stored entry. The form is kept in state
 * and as a draft, and entryOf derives from it the kind and cents that save sends. An effect
 * compares the form with the current ledger: it fits or drops a restored draft and starts afresh
 * if an entry believed lost turns out to be stored. That recognition rests on the id in the form,
 * which stays the same through every retry.
 */
import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { attachmentPhotoBase64 } from '@/core/photos/encode';
import { uploadPersonalPhoto } from '@/core/photos/personal-photos';
import { codeOf } from '@/core/problems';
import { typedCents } from '@/money/per-person-amounts';
import { firstNameOr } from '@/money/person-labels';
import { openPhoto } from '@/platform/photo-picker';
import { showHeadsUp, showProblem } from '@/shell/alerts';
import { useLeave } from '@/shell/navigation/leave';
import { showToast } from '@/ui/toasts';
import { addEntry, BALANCE_CHANGED } from '../ledger/ledger-entries';
import { markLedgerTouched } from '../ledger/touched-ledgers';
import {
  allowedPart,
  amountOrBlank,
  type EntryForm,
  entryOf,
  isEmptyForm,
  missing,
  modeOf,
  newForm,
  savedToast,
} from './entry-form';
import { useEntryPeople } from './use-entry-people';

export type EntryParams = {
  /** The user's row for the person; without it the user chooses first. */
  friend: string | null;
  /** Shown until the row is loaded. */
  name?: string;
  kind?: string;
};

/** An IOU or payment in the making, and the steps that finish it. */
export function usePersonalEntry(userId: string, { friend, name, kind }: EntryParams) {
  const mode = modeOf(friend, kind);
  const people = useEntryPeople(userId);
  const leave = useLeave('/friends');
  // The key holds mode and friend, so an IOU and a payment with the same person are separate
  // drafts.
  const draft = useSheetDraft<EntryForm>(draftKey('personal-entry', mode, friend));
  const [form, setForm] = useState(() => draft.initial ?? newForm(friend, kind));
  // A draft that already has a person skips the choosing step.
  const [step, setStep] = useState<'who' | 'form'>(form.friendId ? 'form' : 'who');
  const [saving, setSaving] = useState(false);
  const [attaching, setAttaching] = useState(false);
  // Merges into the latest form, not the one seen at render time. An upload that ends late thus
  // keeps what was typed meanwhile.
  const change = (part: Partial<EntryForm>) => setForm((now) => ({ ...now, ...part }));
  useKeepDraft(draft, form, isEmptyForm(form));

  const person = people.people.find(({ id }) => id === form.friendId);
  /** Removed meanwhile, on another phone say. */
  const personGone = people.loaded && form.friendId !== null && !person;
  // The name from the route belongs to the friend from the route, so it is dropped when somebody
  // else is chosen or the row is gone.
  const fullName = person?.name ?? (form.friendId === friend && !personGone ? name : undefined);
  const first = people.names.get(form.friendId ?? '') || firstNameOr(fullName, 'Them');
  // A payment goes by nothing that is only remembered.
  const balanceCents = mode === 'iou' || people.loaded ? people.balanceWith(form.friendId) : 0;
  const entry = entryOf(mode, form, balanceCents);

  // Goes back to the form if the route fixed the friend, otherwise to choosing one.
  function clearDraft(): void {
    draft.clear();
    setForm(newForm(friend, kind));
    setStep(friend ? 'form' : 'who');
  }

  // What was typed a minute ago may not fit the ledger any more.
  const restored = draft.restored && people.loaded;
  // Holds just for the person the draft came with, not for one chosen afterwards.
  const draftOutdated = restored && personGone && form.friendId === draft.initial?.friendId;
  // The whole balance is already too much for a part: with 900 cents owed, 900 is too large and
  // 899 is not.
  const partTooLarge =
    restored && mode === 'settle' && form.part && typedCents(form.amount) >= Math.abs(balanceCents);
  // Its answer got lost. Whatever the form said next would change that entry.
  const savedAfterAll = !saving && people.loaded && people.holds(form.id);
  // Runs after every render, as it has no dependency list. A stored entry comes first, because its
  // form is replaced whole and needs no fitting.
  useEffect(() => {
    if (savedAfterAll) {
      clearDraft();
      showToast('It was saved after all.');
    } else if (draftOutdated) clearDraft();
    else if (partTooLarge) change({ amount: amountOrBlank(allowedPart(form.amount, balanceCents)) });
  });

  async function save(): Promise<void> {
    const { friendId, note, date, photo, method, id } = form;
    // Does nothing without a person or with zero cents, whatever the button allowed.
    if (!friendId || !entry.cents) return;
    setSaving(true);
    Keyboard.dismiss();
    try {
      await addEntry({
        id,
        ownerId: userId,
        friendId,
        kind: entry.kind,
        amountCents: entry.cents,
        note,
        occurredOn: date,
        photoPath: mode === 'settle' ? photo?.path : null,
        method,
        // The other person may have recorded the same payment meanwhile.
        seenCents: mode === 'settle' ? balanceCents : undefined,
      });
    } catch (error) {
      // The form is kept. The reload is awaited before saving ends, so the next try goes out with
      // the new balance: in the test, $9.00 is refused and $4.00 is offered.
      if (codeOf(error) === BALANCE_CHANGED) {
        await people.reload();
        setSaving(false);
        showHeadsUp({
          title: 'Your balance has changed',
          message: `Something changed between you and ${first} since you opened this, so nothing was saved. Here is where you stand now.`,
        });
        return;
      }
      setSaving(false);
      showProblem({
        title: 'Couldn’t save the entry',
        error,
        nothingChanged: true,
        // Calls the save of this same render, so the retry sends the same form under the same id.
        retry: () => void save(),
      });
      return;
    }
    // saving stays true from here on. The ledger may reload with this entry before the screen is
    // gone, and savedAfterAll would then clear the form and show a second toast.
    markLedgerTouched([friendId]);
    draft.commit();
    leave();
    showToast(savedToast(mode, form, balanceCents, entry.cents, first));
  }

  async function attachProof(): Promise<void> {
    try {
      const picked = await openPhoto('library');
      // Closing the picker without a choice is no error and leaves the form as it was.
      if (!picked) return;
      setAttaching(true);
      const path = await uploadPersonalPhoto(userId, await attachmentPhotoBase64(picked));
      // The photo enters the form after the upload has returned its path, because the path is what
      // save sends.
      change({ photo: { uri: picked.uri, path } });
    } catch (error) {
      showProblem({ title: 'Couldn’t attach the screenshot', error, retry: () => void attachProof() });
    } finally {
      setAttaching(false);
    }
  }

  return {
    mode,
    people,
    form,
    change,
    step,
    setStep,
    person,
    name: fullName,
    first,
    balanceCents,
    entry,
    hint: missing(mode, personGone ? { ...form, friendId: null } : form, entry),
    /** There is nothing to pay. */
    square: mode === 'settle' && people.loaded && balanceCents === 0,
    /** An earlier try to fill this form, which the user may throw away. */
    restored: draft.restored,
    clearDraft,
    saving,
    canSave: form.friendId !== null && !personGone && entry.cents > 0 && (mode === 'iou' || people.loaded),
    // Wrapped so that a press handler neither passes its event on nor gets a promise back.
    save: () => void save(),
    attaching,
    attachProof: () => void attachProof(),
  };
}

export type PersonalEntry = ReturnType<typeof usePersonalEntry>;
