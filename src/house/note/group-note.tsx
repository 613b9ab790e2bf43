import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useFocusData } from '@/core/data/use-focus-data';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { fetchGroup, setGroupNote } from '@/core/groups/groups';
import { useSession } from '@/core/session/session-provider';
import { useLeave } from '@/shell/navigation/leave';
import { Button, colors, control, Input, Screen, SheetHeader, space, Text } from '@/ui';
import { DraftRestored, RetryBanner } from '@/ui/interaction/status';
import { SheetSave } from '../sheet-save';
import { saveHouseNote } from './save-note';

const MAX_LENGTH = 2000;
/** Edits the note of the house, or of the trip that the route names. */
export function GroupNote() {
  const { group: named } = useLocalSearchParams<{ group?: string }>();
  const { house } = useSession();
  const id = named || house?.id || null;
  return <NoteEditor key={id} groupId={id} />;
}

function NoteEditor({ groupId }: { groupId: string | null }) {
  const close = useLeave('/');
  const { house, session, refreshHouse } = useSession();
  const { data: group } = useFocusData(async () => (groupId ? fetchGroup(groupId) : null), [groupId]);
  const draft = useSheetDraft<string>(draftKey('group-note', groupId));
  const [typed, setTyped] = useState(draft.initial);
  const [busy, setBusy] = useState(false);
  const [failed, setFailed] = useState(false);

  const stored = group?.note ?? '';
  const text = typed ?? stored;
  const changed = text.trim() !== stored.trim();
  useKeepDraft(draft, typed ?? '', typed === null || (group !== null && !changed));
  const isTrip = group ? group.type === 'trip' : groupId !== null && groupId !== house?.id;
  const canSave = group !== null && changed && !busy;

  async function save(): Promise<void> {
    if (!groupId || !canSave) return;
    const note = text.trim();
    if (!isTrip && session) {
      draft.commit();
      close();
      return saveHouseNote({ groupId, note, by: session.user.id, refreshHouse });
    }
    setBusy(true);
    setFailed(false);
    try {
      await setGroupNote(groupId, note);
      draft.commit();
      close();
    } catch {
      setFailed(true);
    }
    setBusy(false);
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
      <Input
        accessibilityLabel={isTrip ? 'Trip note' : 'Note'}
        placeholder={isTrip ? undefined : 'House rules, the wifi password, bring cash…'}
        value={text}
        onChangeText={setTyped}
        multiline
        maxLength={MAX_LENGTH}
        autoFocus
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
          <Button title="Save" disabled={!canSave} onPress={() => void save()} />
        </>
      )}
    </Screen>
  );
}
