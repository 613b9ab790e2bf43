/*
 * Welcomes a new member and tells them how earlier spending touches them. The money sentence loads
 * on its own, so the heading and button are there from the start.
 */
import { StyleSheet, View } from 'react-native';
import { useHoldsHouseSetup } from '@/core/invitations/first-run';
import { useHeadingFocus } from '@/platform/heading-focus';
import { avatarSize, Button, colors, iconSize, Screen, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { useMoneyBefore } from './use-money-before';

type JoinedWelcomeProps = { groupId: string; name: string; isTrip: boolean; onDone: () => void };

/** Greets somebody who has just joined a house or trip. */
export function JoinedWelcome({ groupId, name, isTrip, onDone }: JoinedWelcomeProps) {
  // Hooks must run on every render, so a trip passes null instead of skipping the call.
  useHoldsHouseSetup(isTrip ? null : groupId);
  return (
    <Screen scroll={false} topInset style={{ justifyContent: 'center', gap: space[4] }}>
      <View style={styles.disc}>
        <Icon name="checkmark" size={iconSize.lg} color={colors.positive} />
      </View>
      <Text
        ref={useHeadingFocus()}
        variant="title1"
        accessibilityRole="header"
        style={{ textAlign: 'center' }}
      >
        Welcome to {name}
      </Text>
      <WhatCounts groupId={groupId} />
      <Button title={isTrip ? 'Open the trip' : 'Take me home'} onPress={onDone} />
    </Screen>
  );
}

/**
 * Undefined keeps the line in place but invisible, so no half sentence shows while loading. An
 * empty text brings the standard sentence, null leaves just “You’re in.”, and other text is shown
 * as it came.
 */
function WhatCounts({ groupId }: { groupId: string }) {
  const before = useMoneyBefore(groupId);
  const rest =
    before === ''
      ? 'Shared expenses count from today — nothing from before you joined is yours to pay.'
      : before;
  return (
    <Text color={colors.textMuted} style={{ textAlign: 'center', opacity: before === undefined ? 0 : 1 }}>
      You’re in. {rest}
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
