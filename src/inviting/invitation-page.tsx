import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { useHouseless } from '@/core/flags/houseless';
import { useSession } from '@/core/session/session-provider';
import { Button, colors, iconSize, Row, radius, Screen, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

/** The page that an invitation or a code leads to. */
export const InvitationPage = ({ children }: { children: ReactNode }) => (
  <Screen topInset style={{ flexGrow: 1, justifyContent: 'center', gap: space[4] }}>
    {children}
  </Screen>
);

export const InvitationTitle = ({ text }: { text: string }) => (
  <Text variant="title1" accessibilityRole="header">
    {text}
  </Text>
);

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
      onPress={() => router.replace(house || houseless ? '/' : '/onboarding')}
    />
  );
}
