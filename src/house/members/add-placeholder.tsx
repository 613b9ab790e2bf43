/*
 * Asks for a name and adds a spot under it to a group. The group comes from the route or, failing
 * that, is the viewer's house; trips get a notice instead of the form. What is typed is kept as a
 * draft for that group until the spot has been added, so a failed attempt loses nothing.
 */
import { useLocalSearchParams } from 'expo-router';
import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { draftKey } from '@/core/drafts/draft-store';
import { useKeepDraft, useSheetDraft } from '@/core/drafts/use-sheet-draft';
import { addPlaceholderMember, placeholderErrorMessage } from '@/core/groups/placeholders';
import { useGroup } from '@/core/groups/use-group';
import { NOTHING_CHANGED } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { useLeave } from '@/shell/navigation/leave';
import { Button, Input, Screen, SheetHeader, space, Text } from '@/ui';
import { DraftRestored } from '@/ui/states';

const NAME_MAX = 60;

/** Makes a spot for somebody who is not on Hovi yet. */
export function AddPlaceholder() {
  const { group: named } = useLocalSearchParams<{ group?: string }>();
  const { house } = useSession();
  const { isTrip } = useGroup(named);
  // An empty parameter also falls back to the house, which ?? would not do.
  const groupId = named || house?.id;
  if (!groupId) return <NotFoundSheet title="Someone not on Hovi" />;
  // The key makes a new form for another group, so that neither text nor draft carries over.
  return isTrip ? <NoneOnTrips /> : <PlaceholderForm key={groupId} groupId={groupId} />;
}

function NoneOnTrips() {
  const close = useLeave('/');
  return (
    <Screen fit>
      <SheetHeader title="Trips are for people on Hovi" onClose={close} />
      <Text style={{ textAlign: 'center', marginBottom: space[5] }}>Send them the trip link instead.</Text>
      <Button title="OK" onPress={close} />
    </Screen>
  );
}

function PlaceholderForm({ groupId }: { groupId: string }) {
  const close = useLeave('/');
  const { refreshHouse } = useSession();
  const draft = useSheetDraft<string>(draftKey('add-placeholder', groupId));
  const [text, setText] = useState(draft.initial ?? '');
  const [adding, setAdding] = useState(false);
  const [tried, setTried] = useState(false);
  const field = useRef<TextInput>(null);
  // Decides whether there is anything to add or keep: a text of spaces counts as empty, though the
  // field still shows it.
  const name = text.trim();
  useKeepDraft(draft, text, !name);

  // Reached from the button, the keyboard's done key and the retry of the problem alert. The retry
  // calls this same closure, so it sends the name of the failed attempt.
  async function submit(): Promise<void> {
    if (adding) return;
    if (!name) {
      // The error under the field waits for a first empty attempt and goes as soon as there is a
      // name.
      setTried(true);
      // A single-line field gives up its focus on submit by default, so it is taken back a frame
      // later.
      requestAnimationFrame(() => field.current?.focus());
      return;
    }
    setAdding(true);
    try {
      await addPlaceholderMember(groupId, name);
    } catch (error) {
      setAdding(false);
      const plain = placeholderErrorMessage(error);
      showProblem({
        title: `Couldn’t add ${name}`,
        plain,
        error,
        ghost: 'person',
        nothingChanged: NOTHING_CHANGED,
        retry: submit,
      });
      return;
    }
    // Done after the server call has succeeded; a failure returns earlier and leaves the draft
    // alone.
    draft.commit();
    close();
    setAdding(false);
    // The sheet is already told to close, so nobody waits in it for the refresh.
    await refreshHouse();
  }

  return (
    <Screen fit>
      <SheetHeader title="Someone not on Hovi" onClose={close} />
      {draft.restored && (
        <DraftRestored
          onClear={() => {
            // Both are needed: one drops the draft, the other empties the field on screen.
            draft.clear();
            setText('');
          }}
        />
      )}
      <Input
        ref={field}
        accessibilityLabel="Their name"
        placeholder="Their name"
        value={text}
        maxLength={NAME_MAX}
        onChangeText={setText}
        autoFocus
        autoCapitalize="words"
        autoComplete="name"
        returnKeyType="done"
        onSubmitEditing={() => void submit()}
        error={tried && !name ? 'Add their name' : undefined}
      />
      <Button title="Add" loading={adding} onPress={() => void submit()} />
    </Screen>
  );
}
