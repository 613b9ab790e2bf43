import { View } from 'react-native';
import { Button, colors, space, Text } from '@/ui';
import { CardGround } from './card-ground';
import { INK } from './card-ink';

/** In the place of the balances while there is nobody to have one with. */
export function AddFriendCard({ onPress }: { onPress: () => void }) {
  return (
    <CardGround kind="friends">
      <View style={{ alignItems: 'center', gap: space[2] }}>
        <Text variant="title2" color={colors.text} accessibilityRole="header" style={{ textAlign: 'center' }}>
          Split with friends
        </Text>
        <Text color={INK.muted[1]} style={{ textAlign: 'center' }}>
          Add a friend to start splitting bills and keeping track of IOUs.
        </Text>
        <Button
          title="Add a friend"
          icon="person-add-outline"
          small
          onPress={onPress}
          style={{ marginTop: space[2] }}
        />
      </View>
    </CardGround>
  );
}
