import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { failureWords, isNetworkError } from '@/core/problems';
import { Button, Input, Sheet } from '@/ui';
import { isValidInviteEmail } from './email-invitations';
import { typedName } from './picker-rules';

/** Adds a person and answers the id to pick; a failure's message is shown. */
export type AddNew = (person: { name: string; email: string }) => Promise<string>;

type AddSomeoneSheetProps = {
  visible: boolean;
  /** What was searched for: probably their name. */
  query: string;
  emailRequired: boolean;
  onAddNew: AddNew;
  onAdded: (id: string) => void;
  onClose: () => void;
};

/** Takes the name of somebody new, and an address for their invitation. */
export function AddSomeoneSheet({ visible, onClose, ...form }: AddSomeoneSheetProps) {
  const [busy, setBusy] = useState(false);
  return (
    <Sheet
      visible={visible}
      onClose={() => !busy && onClose()}
      dismissible={!busy}
      title="Add someone new"
      subtitle={
        form.emailRequired
          ? 'They get one email, and join this once they’re on Hovi.'
          : 'Add an email and they get one invite. A name alone stays on your list only.'
      }
    >
      <AddForm {...form} busy={busy} setBusy={setBusy} />
    </Sheet>
  );
}

type AddFormProps = Omit<AddSomeoneSheetProps, 'visible' | 'onClose'> & {
  busy: boolean;
  setBusy: (busy: boolean) => void;
};

/** Begins anew with each opening. */
function AddForm({ query, emailRequired, onAddNew, onAdded, busy, setBusy }: AddFormProps) {
  const [name, setName] = useState(() => typedName(query));
  const [email, setEmail] = useState('');
  const [tried, setTried] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);
  const nameField = useRef<TextInput>(null);
  const emailField = useRef<TextInput>(null);

  const hasName = name.trim() !== '';
  const hasEmail = email.trim() !== '';
  const emailFits = hasEmail ? isValidInviteEmail(email) : !emailRequired;

  async function submit(): Promise<void> {
    if (busy) return;
    if (!hasName || !emailFits) {
      setTried(true);
      requestAnimationFrame(() => (hasName ? emailField : nameField).current?.focus());
      return;
    }
    setBusy(true);
    setFailure(null);
    try {
      onAdded(await onAddNew({ name: name.trim(), email: email.trim() }));
    } catch (error) {
      const words = isNetworkError(error) ? 'That may not have worked.' : 'Could not add them. Try again.';
      setFailure(failureWords(error, words));
    } finally {
      setBusy(false);
    }
  }

  function emailError(): string | undefined {
    if (!hasEmail && tried && emailRequired) return 'Add their email so they get the invite.';
    if (hasEmail && !emailFits) return 'That doesn’t look like an email address.';
    return failure ?? undefined;
  }

  return (
    <>
      <Input
        ref={nameField}
        label="Name"
        value={name}
        onChangeText={setName}
        error={tried && !hasName ? 'Add their name' : undefined}
        autoCapitalize="words"
        autoFocus
        maxLength={60}
        onSubmitEditing={() => emailField.current?.focus()}
      />
      <Input
        ref={emailField}
        label={emailRequired ? 'Email' : 'Email (optional)'}
        value={email}
        onChangeText={setEmail}
        error={emailError()}
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        maxLength={254}
        returnKeyType="done"
        onSubmitEditing={submit}
      />
      <Button title="Add" loading={busy} onPress={submit} />
    </>
  );
}
