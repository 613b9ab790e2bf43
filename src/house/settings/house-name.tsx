/*
 * Lets an admin rename the house in a sheet whose unsaved text is kept as a draft. The field shows
 * the typed text, or the stored name while nothing has been typed. Saving writes the trimmed name,
 * refreshes the house, commits the draft and closes, in that order, so a failure on the way leaves
 * sheet and draft in place.
 */
import { useState } from 'react';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { isAdminOf } from '@/core/groups/find-member';
import { HOUSE_NAME_MAX, houseNameErrorMessage, setHouseName } from '@/core/groups/groups';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { useLeave } from '@/shell/navigation/leave';
import { colors, Input, Screen, SHEET_HEADER_TOP, SheetHeader, SheetSave } from '@/ui';
import { DraftRestored } from '@/ui/states';

/** Renames the house. */
export function HouseName() {
  const { house } = useSession();
  // The key remounts the sheet when the house changes, so text typed for one house is not carried
  // over to another.
  return house ? <NameSheet key={house.id} /> : <NotFoundSheet title="House name" />;
}

function NameSheet() {
  const close = useLeave('/');
  const { house, members, session, refreshHouse } = useSession();
  const isAdmin = isAdminOf(members, session?.user.id);
  const draft = useSheetDraft<string>(draftKey('house-name', house?.id));
  // Null means untouched. An emptied field is "", which must not fall back to the stored name,
  // hence ?? below.
  const [typed, setTyped] = useState(draft.initial);
  const [busy, setBusy] = useState(false);

  const stored = house?.name ?? '';
  const text = typed ?? stored;
  const name = text.trim();
  const canSave = house !== null && isAdmin && name !== '' && name !== stored && !busy;
  // Outer spaces do not count as a change: "Home " over a stored "Home" has nothing to keep.
  useKeepDraft(draft, typed ?? '', typed === null || name === stored.trim());

  async function save(): Promise<void> {
    // The keyboard's done key gets here without the save button, so the conditions are checked
    // again.
    if (!house || !canSave) return;
    setBusy(true);
    try {
      await setHouseName(house.id, name);
      await refreshHouse();
      draft.commit();
      close();
    } catch (error) {
      // The retry is the save of the render that failed: it sends the name as it was then, and its
      // canSave is still true.
      showProblem({
        title: 'Couldn’t rename the house',
        plain: houseNameErrorMessage(error),
        error,
        ghost: 'page',
        retry: save,
      });
    }
    setBusy(false);
  }

  return (
    <Screen style={{ paddingTop: SHEET_HEADER_TOP }}>
      <SheetHeader
        title="House name"
        onClose={close}
        right={<SheetSave enabled={canSave} busy={busy} ink={colors.accentInk} onPress={() => void save()} />}
      />
      {draft.restored && (
        <DraftRestored
          onClear={() => {
            // Null rather than "", so the field goes back to the stored name.
            draft.clear();
            setTyped(null);
          }}
        />
      )}
      <Input
        label="Name"
        placeholder="House name"
        value={text}
        onChangeText={setTyped}
        maxLength={HOUSE_NAME_MAX}
        autoCapitalize="words"
        autoFocus
        returnKeyType="done"
        onSubmitEditing={() => void save()}
        editable={isAdmin && !busy}
      />
    </Screen>
  );
}
