import { useRef, useState } from 'react';
import { type TextInput, View } from 'react-native';
import { setUsername } from '@/core/people/profiles';
import { useUsernameCheck } from '@/core/people/use-username-check';
import { USERNAME_MAX, usernameChangeAvailableAt, usernameErrorMessage } from '@/core/people/usernames';
import type { ProfileRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';
import { useLeave } from '@/shell/navigation/leave';
import { Button, colors, control, ErrorText, Input, iconSize, space } from '@/ui';
import { useSteady } from '@/ui/base/use-steady';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { AccountPage } from '../account-page';
import { NextChange } from './next-change';
import { UsernameVerdictLine } from './username-verdict-line';

/** Changes the username alone. */
export function Username() {
  const { profile } = useSession();
  return (
    <AccountPage title="Username">
      {profile && <UsernameForm key={profile.id} profile={profile} />}
    </AccountPage>
  );
}

function UsernameForm({ profile }: { profile: ProfileRecord }) {
  const { refreshHouse } = useSession();
  const leave = useLeave('/settings');
  const [typed, setTyped] = useState<string | null>(null);
  const [saving, setSaving] = useState(false);
  const [tried, setTried] = useState(false);
  const field = useRef<TextInput>(null);
  const nextChange = usernameChangeAvailableAt(profile);
  // Another phone may change it meanwhile, after which it can't be changed here.
  const editing = typed !== null && !nextChange;
  const text = editing ? typed : (profile.username ?? '');
  const check = useUsernameCheck(text, profile.username);
  const unchanged = !check.value || check.verdict === 'current';
  const showHint = tried && editing && unchanged;
  const focus = () => requestAnimationFrame(() => field.current?.focus());

  const save = useSteady(async (): Promise<void> => {
    if (saving) return;
    if (!editing || check.verdict !== 'ok') {
      setTried(true);
      focus();
      return;
    }
    setSaving(true);
    try {
      await setUsername(check.value);
      await refreshHouse();
      leave();
    } catch (error) {
      showProblem({
        title: 'Couldn’t save your username',
        plain: usernameErrorMessage(error),
        error,
        ghost: 'person',
        retry: () => void save(),
      });
    }
    setSaving(false);
  });

  return (
    <View style={{ gap: space[3] }}>
      <View>
        <Input
          ref={field}
          accessibilityLabel="Username"
          prefix="@"
          placeholder="e.g. kemo_l"
          value={text}
          onChangeText={setTyped}
          editable={editing}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="username"
          // One more, for an @ in front.
          maxLength={USERNAME_MAX + 1}
          returnKeyType="done"
          onSubmitEditing={() => void save()}
          containerStyle={{ marginBottom: 0 }}
          style={[
            !editing && { paddingRight: control.target + space[2] },
            editing && { borderColor: showHint ? colors.negative : colors.borderStrong },
          ]}
        />
        {!editing && (
          <Press
            label="Edit username"
            disabled={nextChange !== null}
            onPress={() => {
              setTyped(text);
              focus();
            }}
            style={{
              position: 'absolute',
              right: space[1],
              top: 0,
              bottom: 0,
              width: control.target,
              alignItems: 'center',
              justifyContent: 'center',
            }}
            pressedStyle={{ opacity: 0.6 }}
          >
            <Icon name="pencil" size={iconSize.md} color={nextChange ? colors.textFaint : colors.text} />
          </Press>
        )}
      </View>
      {editing && <UsernameVerdictLine check={check} />}
      {showHint && (
        <ErrorText>{check.value ? 'That’s already your username' : 'Type the username you want'}</ErrorText>
      )}
      {nextChange && <NextChange date={nextChange} />}
      {editing && <Button title="That's me" loading={saving} onPress={() => void save()} />}
    </View>
  );
}
