import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/button';
import { Icon } from '@/ui/icon';
import { Screen } from '@/ui/screen';
import { Text } from '@/ui/text';
import { avatarSize, colors, iconSize, space } from '@/ui/tokens';

type JoinedWelcomeProps = { name: string; isTrip: boolean; onDone: () => void };

/** Greets somebody who has just joined a house or trip. */
export const JoinedWelcome = ({ name, isTrip, onDone }: JoinedWelcomeProps) => (
  <Screen scroll={false} topInset style={{ justifyContent: 'center', gap: space[4] }}>
    <View style={styles.disc}>
      <Icon name="checkmark" size={iconSize.lg} color={colors.positive} />
    </View>
    <Text variant="title1" accessibilityRole="header" style={{ textAlign: 'center' }}>
      Welcome to {name}
    </Text>
    <Text color={colors.textMuted} style={{ textAlign: 'center' }}>
      You’re in. Shared expenses count from today — nothing from before you joined is yours to pay.
    </Text>
    <Button title={isTrip ? 'Open the trip' : 'Take me home'} onPress={onDone} />
  </Screen>
);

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
