import { View } from 'react-native';
import { useSession } from '@/core/session/session-provider';
import { Button, colors, Input, space, Text } from '@/ui';
import { AccountPage } from '../account-page';
import { CODE_LENGTH } from './email-code';
import { useEmailChange } from './use-email-change';

/** Changes the address of the account, which codes prove to be the user's. */
export function ChangeEmail() {
  const { session } = useSession();
  return (
    <AccountPage title="Email">
      {session && <EmailForm key={session.user.id} accountEmail={session.user.email ?? ''} />}
    </AccountPage>
  );
}

function EmailForm({ accountEmail }: { accountEmail: string }) {
  const change = useEmailChange(accountEmail);
  return change.step === 'address' ? (
    <AddressStep change={change} />
  ) : (
    <CodeStep key={change.step} change={change} />
  );
}

type StepProps = { change: ReturnType<typeof useEmailChange> };

function AddressStep({ change }: StepProps) {
  return (
    <View style={{ gap: space[4] }}>
      <Input
        ref={change.field}
        label="Email"
        placeholder="you@example.com"
        value={change.typed}
        onChangeText={change.type}
        error={change.error ?? undefined}
        autoFocus
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        onSubmitEditing={change.canSend ? change.sendCodes : undefined}
        containerStyle={{ marginBottom: 0 }}
      />
      <Text variant="caption" color={colors.textMuted}>
        We’ll email a {CODE_LENGTH}-digit code to the new address. Your current email keeps working until you
        enter it.
      </Text>
      <Button
        title="Send code"
        disabled={!change.canSend}
        loading={change.working}
        onPress={change.sendCodes}
      />
    </View>
  );
}

function CodeStep({ change }: StepProps) {
  return (
    <View style={{ gap: space[4] }}>
      {change.step === 'new-code' ? (
        <Text>
          Enter the {CODE_LENGTH}-digit code we sent to <Text variant="bodyStrong">{change.newAddress}</Text>.
        </Text>
      ) : (
        <Text>
          One more: we also sent a code to your current address,{' '}
          <Text variant="bodyStrong">{change.currentAddress}</Text>, to make sure the change is yours.
        </Text>
      )}
      <Input
        ref={change.field}
        label="Code"
        placeholder={'0'.repeat(CODE_LENGTH)}
        value={change.code}
        onChangeText={change.typeCode}
        error={change.error ?? undefined}
        autoFocus
        keyboardType="number-pad"
        autoComplete="one-time-code"
        maxLength={CODE_LENGTH}
        onSubmitEditing={change.checkCode}
        containerStyle={{ marginBottom: 0 }}
      />
      <View style={{ gap: space[2] }}>
        <Button
          title="Confirm"
          disabled={!change.canCheck}
          loading={change.working}
          onPress={change.checkCode}
        />
        <Button
          title="Use a different address"
          variant="ghost"
          disabled={change.working}
          onPress={change.startOver}
        />
      </View>
    </View>
  );
}
