import type { ReactNode } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { useHouseless } from '@/core/flags/houseless';
import { setJoinIntent } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { useHeadingFocus } from '@/platform/heading-focus';
import { openAlone } from '@/shell/navigation/leave';
import { Button, colors, iconSize, Row, radius, Screen, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

/** The page that an invitation or a code leads to. */
export const InvitationPage = ({ children }: { children: ReactNode }) => (
  <Screen topInset style={{ flexGrow: 1, justifyContent: 'center', gap: space[4] }}>
    {children}
  </Screen>
);

export const InvitationTitle = ({ text }: { text: string }) => (
  <Text ref={useHeadingFocus()} variant="title1" accessibilityRole="header">
    {text}
  </Text>
);

/** While it is looked up where an invitation leads. */
export const InvitationLoading = ({ text }: { text: string }) => (
  <InvitationPage>
    <ActivityIndicator size="large" color={colors.accent} />
    <Text color={colors.textMuted} style={{ textAlign: 'center' }}>
      {text}
    </Text>
  </InvitationPage>
);

type InvitationProblemProps = { title: string; message: string; onRetry?: () => void };

/** In place of an invitation that leads nowhere, or has not been reached. */
export function InvitationProblem({ title, message, onRetry }: InvitationProblemProps) {
  const { house } = useSession();
  const houseless = useHouseless();
  function leave(): void {
    // Whoever came for a group and has none goes on to where a fresh code is typed.
    if (!onRetry && !house && !houseless) void setJoinIntent(true);
    openAlone('/');
  }
  return (
    <InvitationPage>
      <View accessibilityRole="alert" style={{ gap: space[2] }}>
        <InvitationTitle text={title} />
        <Text color={colors.textMuted}>{message}</Text>
      </View>
      {onRetry && <Button title="Try again" onPress={onRetry} />}
      <Button
        title={house ? 'Back to your house' : 'Get started'}
        variant={onRetry ? 'secondary' : 'primary'}
        onPress={leave}
      />
    </InvitationPage>
  );
}

/** Says that saying yes means moving out. `step` begins the sentence: "Joining Wattle St". */
export const MovingOut = ({ from, step }: { from: string; step: string }) => (
  <Row
    style={{
      alignItems: 'flex-start',
      gap: space[3],
      padding: space[4],
      borderRadius: radius.md,
      backgroundColor: colors.accentWash,
    }}
  >
    <Icon name="alert-circle-outline" size={iconSize.md} color={colors.accentInk} />
    <Text variant="caption" color={colors.accentInk} style={{ flex: 1 }}>
      {`You are in ${from} today. ${step} moves you out of it — your past expenses stay in its records.`}
    </Text>
  </Row>
);

export function NotNow({ disabled }: { disabled: boolean }) {
  const { house } = useSession();
  const houseless = useHouseless();
  return (
    <Button
      title="Not now"
      variant="ghost"
      disabled={disabled}
      onPress={() => openAlone(house || houseless ? '/' : '/onboarding')}
    />
  );
}
