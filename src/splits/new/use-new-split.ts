import { useEffect, useRef, useState } from 'react';
import type { useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { toggleIn } from '@/money/expense-filter';
import type { HeldRounding } from '../engine/rounding';
import type { StoredSplit } from '../split-data';
import { newSplit, type SplitDraft } from './split-draft';
import { useSaveSplit } from './use-save-split';
import { type SplitForm, useKeptSplit, useSplitForm } from './use-split-form';
import { useSplitPeople } from './use-split-people';
import { useSplitPhoto } from './use-split-photo';

type Options = {
  userId: string;
  friendId: string | null;
  start: SplitDraft;
  draft: ReturnType<typeof useSheetDraft<SplitDraft>>;
  held: HeldRounding | null;
  /** The split that is changed. */
  editing: StoredSplit['split'] | null;
  leave: () => void;
  showPeople: () => void;
};

const NOBODY: readonly string[] = [];

export type NewSplitState = ReturnType<typeof useNewSplit>;

/** A split in the making: its people, its form, its photo, and how it is saved. */
export function useNewSplit(options: Options) {
  const { userId, friendId, start, draft, held, editing, leave, showPeople } = options;
  const [sheet, setSheet] = useState<'split' | 'photo' | null>(null);

  const people = useSplitPeople(editing ? start.people : NOBODY, start.removed);

  const latest = useRef<SplitForm | null>(null);
  const photo = useSplitPhoto(
    () => latest.current!,
    () => setSheet(null),
  );
  const form = useSplitForm({
    people,
    start,
    resumed: editing !== null || draft.initial !== null,
    isStored: editing !== null,
    held,
    itemsPending: photo.itemsPending,
  });
  useEffect(() => {
    latest.current = form;
  });
  useKeptSplit(form, draft, friendId);
  const [openedWith, setOpenedWith] = useState<string | null>(null);
  if (editing && openedWith === null && people.loaded) setOpenedWith(form.moneyKey);

  // Whom the phone doesn't remember would have no part in the bill.
  const remembered = !people.unknown && form.people.every((key) => form.table.includes(key));

  const storedPath = form.photo?.kind === 'saved' ? form.photo.path : null;
  const signed = useSignedPhotos([storedPath]);
  const saving = useSaveSplit({
    userId,
    editing,
    sharesStay: openedWith === form.moneyKey,
    form,
    friends: people.friends,
    accounts: people.accounts,
    photo,
    showPeople,
    showMethods: () => setSheet('split'),
    onSaved: draft.commit,
    leave,
  });

  return {
    ...saving,
    people,
    /** The people can be worked with. A stored split waits for the present ledger. */
    ready: people.loaded || (!editing && remembered),
    form,
    photo,
    /** Where the photo can be seen. */
    photoUri: form.photo?.kind === 'new' ? form.photo.uri : storedPath && (signed.get(storedPath) ?? null),
    /** What each person pays can't be told before the lines are read. */
    waitsForItems: form.method === 'items' && photo.itemsPending,
    sheet,
    setSheet,
    addPerson: (key: string) => form.changePeople((now) => [...new Set([...now, key])]),
    togglePerson: (key: string) => form.changePeople((now) => toggleIn(now, key)),
    /** Begins anew, with the same people to start with and the same way of dealing odd cents. */
    clear(): void {
      draft.clear();
      form.reset({ ...newSplit(friendId), seed: form.seed });
      photo.forget();
    },
  };
}
