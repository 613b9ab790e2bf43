/*
 * Shows how the user signs in, lets them sign out their other devices, and leads to deleting the
 * account. Nothing but the page's frame appears without a session, whose user id and sign-in
 * details are passed down to the groups. Deletion depends on the house: a user who must first hand
 * over admin gets a way to the housemates instead of the working delete row.
 */
import { router } from 'expo-router';
import { View } from 'react-native';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { registerForPush } from '@/core/push/registration';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { DeleteAccountRow, needsSuccessor } from '@/house';
import { sentence } from '@/money/text';
import { useConfirm } from '@/shell/confirm';
import { Button, Group, ListRow, space } from '@/ui';
import type { IconName } from '@/ui/icons/icon';
import { showToast } from '@/ui/toasts';
import { AccountPage } from '../account-page';

/**
 * The literal type keeps the icon a valid icon name, so this can stand in for an entry of
 * PROVIDERS.
 */
const EMAIL_CODE = { label: 'Email code', icon: 'mail-outline' } as const;
const PROVIDERS: Record<string, { label: string; icon: IconName }> = {
  google: { label: 'Google', icon: 'logo-google' },
  apple: { label: 'Apple', icon: 'logo-apple' },
};

/** How the user signs in, and the way to end that: on other devices, or for good. */
export function Security() {
  const { session } = useSession();
  return (
    <AccountPage title="Account & security">
      {session && (
        <>
          <SignInGroup email={session.user.email} provider={session.user.app_metadata.provider} />
          <OtherDevicesGroup userId={session.user.id} />
          <DangerZone userId={session.user.id} />
        </>
      )}
    </AccountPage>
  );
}

function SignInGroup({ email, provider = '' }: { email?: string; provider?: string }) {
  // A provider that is missing or not in the table is shown as an email code; "google", for
  // instance, finds its own entry.
  const { label, icon } = PROVIDERS[provider] ?? EMAIL_CODE;
  return (
    <Group title="Sign-in" footer="Identity changes are verified before they take effect.">
      <ListRow icon={icon} title="Signed in with" value={label} />
      <ListRow
        icon="mail-outline"
        title="Email"
        caption={email || 'Not added'}
        onPress={() => router.push('/change-email')}
      />
    </Group>
  );
}

function OtherDevicesGroup({ userId }: { userId: string }) {
  const confirm = useConfirm();
  async function signOutOthers(): Promise<void> {
    // The order matters: this phone is registered for pushes first, and if that throws, no other
    // device is signed out. The work is handed to confirm, and the toast follows only when that
    // answers yes.
    const run = async () => {
      // This phone's pushes may still hang on an earlier session of its own.
      await registerForPush(userId, { prompt: false });
      await twice(async () => {
        // The scope "others" ends the user's other sessions and leaves the one on this phone.
        const { error } = await supabase.auth.signOut({ scope: 'others' });
        // Supabase returns this error instead of throwing it. Without the throw, a failed sign-out
        // would pass for a success.
        if (error) throw error;
      });
    };
    if (await confirm('auth.signOutOthers', {}, { run })) showToast('Other devices signed out');
  }
  return (
    <Group title="Security">
      <ListRow
        icon="phone-portrait-outline"
        title="Sign out other devices"
        onPress={() => void signOutOthers()}
      />
    </Group>
  );
}

function DangerZone({ userId }: { userId: string }) {
  const { house } = useSession();
  const active = useActiveMembers();
  // Without a house there is nobody to hand over to, so the normal delete row appears. When a
  // successor is needed, the row further down has no press handler and merely says why; the button
  // below it opens the housemates.
  if (!house || !needsSuccessor(active, userId)) {
    return (
      <Group title="Danger zone" footer="You’ll see exactly what’s removed, and type DELETE to confirm.">
        <DeleteAccountRow first />
      </Group>
    );
  }
  return (
    <View>
      <Group
        title="Danger zone"
        footer={`${sentence(`You’re the only admin of ${house.name}`)} Make someone else an admin before you delete your account.`}
        style={{ marginBottom: space[4] }}
      >
        <ListRow icon="trash-outline" title="Delete account" caption="Hand over admin first" />
      </Group>
      <Button
        title="Hand over admin"
        icon="people-outline"
        variant="secondary"
        onPress={() => router.push('/housemates')}
      />
    </View>
  );
}
