import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useHoldsHouseSetup } from '@/core/invitations/first-run';
import { useSession } from '@/core/session/session-provider';
import { fetchLeaveMoney, isSettled } from '@/house';
import { avatarSize, Button, colors, iconSize, Screen, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';

type JoinedWelcomeProps = { groupId: string; name: string; isTrip: boolean; onDone: () => void };

/** Greets somebody who has just joined a house or trip. */
export function JoinedWelcome({ groupId, name, isTrip, onDone }: JoinedWelcomeProps) {
  useHoldsHouseSetup();
  return (
    <Screen scroll={false} topInset style={{ justifyContent: 'center', gap: space[4] }}>
      <View style={styles.disc}>
        <Icon name="checkmark" size={iconSize.lg} color={colors.positive} />
      </View>
      <Text variant="title1" accessibilityRole="header" style={{ textAlign: 'center' }}>
        Welcome to {name}
      </Text>
      <WhatCounts groupId={groupId} />
      <Button title={isTrip ? 'Open the trip' : 'Take me home'} onPress={onDone} />
    </Screen>
  );
}

/** Not everybody begins at nothing: some come back, or take a seat that has shared costs. */
function WhatCounts({ groupId }: { groupId: string }) {
  const userId = useSession().session?.user.id;
  const [square, setSquare] = useState<boolean | null>(null);
  useEffect(() => {
    if (!userId) return;
    fetchLeaveMoney(groupId, userId).then(
      (money) => setSquare(isSettled(money)),
      () => setSquare(false),
    );
  }, [groupId, userId]);
  return (
    <Text color={colors.textMuted} style={{ textAlign: 'center', opacity: square === null ? 0 : 1 }}>
      You’re in.
      {square !== false &&
        ' Shared expenses count from today — nothing from before you joined is yours to pay.'}
    </Text>
  );
}

const styles = StyleSheet.create({
  disc: {
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    width: avatarSize.lg,
    height: avatarSize.lg,
    borderRadius: avatarSize.lg / 2,
    backgroundColor: colors.positiveWash,
  },
});
