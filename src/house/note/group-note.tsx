/*
 * Edits the note of a house or a trip and guards against overwriting what somebody else wrote
 * meanwhile. What the user types is kept with the note it was based on, survives as a draft, and
 * is compared with the stored note on each render. A house note closes the sheet at once and is
 * saved in the background by `saveHouseNote`; a trip note is saved while the sheet stays open. If
 * the stored note has changed, the sheet shows it and lets the user keep it or save their own
 * instead.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { isNoteChanged, setGroupNote } from '@/core/groups/groups';
import { useGroup, useWhoIsHereNow } from '@/core/groups/use-group';
import { useSession } from '@/core/session/session-provider';
import { useLeave } from '@/shell/navigation/leave';
import { Button, Card, colors, control, Input, Screen, SheetHeader, SheetSave, space, Text } from '@/ui';
import { DraftRestored, RetryBanner } from '@/ui/states';
import { type PendingNote, setPendingNote, usePendingNote } from './pending-notes';
import { saveHouseNote } from './save-note';

const MAX_LENGTH = 2000;

/** What the user makes of the note that they had before them. */
type Typed = Pick<PendingNote, 'note' | 'before'>;

/** Edits the note of the house, or of the trip that the route names. */
export function GroupNote() {
  const { group: named } = useLocalSearchParams<{ group?: string }>();
  const { house } = useSession();
  const id = named || house?.id || null;
  // The editor reads its draft and unsaved note only when it mounts. The key mounts it anew when
  // the id changes, for instance when the house arrives after the first render.
  return <NoteEditor key={id} groupId={id} />;
}

function NoteEditor({ groupId }: { groupId: string | null }) {
  const close = useLeave('/');
  const { house, session, refreshHouse } = useSession();
  const { group, refresh } = useGroup(groupId);
  useWhoIsHereNow();
  const draft = useSheetDraft<Typed>(draftKey('group-note', groupId));
  /** What the user has written last, and the house has not got yet. */
  const [unsaved] = useState(usePendingNote(groupId ?? ''));
  // A draft comes before a note whose save is pending or failed. Null means nothing typed, so the
  // field follows the stored note; `before` is fixed at the first keystroke and later ones keep
  // it.
  const [typed, setTyped] = useState<Typed | null>(draft.initial ?? unsaved ?? null);
  const [busy, setBusy] = useState(false);
  const [failed, setFailed] = useState(false);

  const stored = group?.note ?? '';
  const text = typed?.note ?? stored;
  // Spaces at either end don't count: 'Old ' against 'Old' is unchanged and can't be saved.
  const changed = text.trim() !== stored.trim();
  // True when the stored note is neither the one the user began with nor their own earlier save.
  // Begun from 'A' with 'B' unsaved, a stored 'B' is just that save arriving, while a stored 'C'
  // came from elsewhere and brings up the warning.
  const isOvertaken =
    group !== null && typed !== null && changed && ![typed.before, unsaved?.note].includes(stored);
  // While the group is still loading, `stored` is '' and can't be compared, so typed text isn't
  // taken for unchanged yet.
  useKeepDraft(draft, typed ?? { note: '', before: '' }, typed === null || (group !== null && !changed));
  // Before the group has loaded, an id that isn't the house's own is taken for a trip, so the
  // right title shows from the start.
  const isTrip = group ? group.type === 'trip' : groupId !== null && groupId !== house?.id;
  const canSave = group !== null && changed && !busy;

  async function save(): Promise<void> {
    if (!groupId || !canSave) return;
    const note = text.trim();
    // The sheet doesn't wait for the save. `GroupNoteCard` shows the pending text and any failure
    // after it has closed.
    if (!isTrip && session) {
      draft.commit();
      close();
      return saveHouseNote({ groupId, note, before: stored, by: session.user.id, refreshHouse });
    }
    setBusy(true);
    setFailed(false);
    try {
      // The stored note goes along as the basis, not `typed.before`. After a warning that is the
      // newer note the user has just seen, so saving replaces it knowingly.
      await setGroupNote(groupId, note, stored);
      draft.commit();
      close();
    } catch (error) {
      // The refresh brings in the other note, which makes `isOvertaken` true and shows the choice;
      // a plain error banner would only offer to send the same thing again.
      if (isNoteChanged(error)) await refresh();
      else setFailed(true);
    }
    setBusy(false);
  }

  // Drops the user's version in both places, the pending note and the draft; with either left, it
  // would come back when the editor next opens.
  function keepTheirs(): void {
    if (groupId) setPendingNote(groupId, null);
    draft.commit();
    close();
  }

  return (
    <Screen fit style={{ gap: space[3] }}>
      <SheetHeader
        title={isTrip ? 'Trip note' : 'Note'}
        onClose={close}
        right={isTrip && <SheetSave enabled={canSave} busy={busy} onPress={() => void save()} />}
      />
      {draft.restored && (
        <DraftRestored
          onClear={() => {
            draft.clear();
            setTyped(null);
          }}
        />
      )}
      {failed && <RetryBanner message="Couldn’t save the note." onRetry={save} />}
      {isOvertaken && <TheirNote note={stored} onKeep={keepTheirs} />}
      <Input
        accessibilityLabel={isTrip ? 'Trip note' : 'Note'}
        placeholder={isTrip ? undefined : 'House rules, the wifi password, bring cash…'}
        value={text}
        onChangeText={(note) => setTyped({ note, before: typed?.before ?? stored })}
        multiline
        maxLength={MAX_LENGTH}
        autoFocus={!isOvertaken}
        editable={group !== null && !busy}
        containerStyle={{ marginBottom: 0 }}
        style={{ minHeight: 2 * control.input, maxHeight: 6 * control.input }}
      />
      {isTrip ? (
        <Text variant="caption" color={colors.textMuted}>
          Everyone on the trip sees this.
        </Text>
      ) : (
        <>
          <Text variant="caption" color={colors.textFaint} tabular style={{ textAlign: 'right' }}>
            {text.length}/{MAX_LENGTH}
          </Text>
          <Button
            title={isOvertaken ? 'Save mine instead' : 'Save'}
            disabled={!canSave}
            onPress={() => void save()}
          />
        </>
      )}
    </Screen>
  );
}

/** What somebody else has made of the note while the user was writing. */
function TheirNote({ note, onKeep }: { note: string; onKeep: () => void }) {
  // An empty note means that it was cleared, so the wording changes and the text box is left out.
  return (
    <Card pad="compact" style={{ marginBottom: 0, gap: space[2] }}>
      <Text variant="captionMedium" color={colors.accentInk} role="alert">
        {note
          ? 'The note was changed while you wrote. It now says:'
          : 'The note was cleared while you wrote.'}
      </Text>
      {note !== '' && (
        <ScrollView style={{ maxHeight: 2 * control.input }}>
          <Text selectable>{note}</Text>
        </ScrollView>
      )}
      <Button title="Keep this note" variant="secondary" small onPress={onKeep} />
    </Card>
  );
}
