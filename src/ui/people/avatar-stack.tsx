import { View } from 'react-native';
import { space } from '../base/tokens';
import { Avatar, type AvatarSize } from './avatar';

type AvatarStackProps = {
  people: readonly { name: string; avatarUrl?: string | null }[];
  size?: AvatarSize;
  nameOnLongPress?: boolean;
};

/** Faces in a row, each a little over the one before. */
export function AvatarStack({ people, size = 'md', nameOnLongPress }: AvatarStackProps) {
  return (
    <View style={{ flexDirection: 'row' }}>
      {people.map((person, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: people may share a name, and a face holds nothing but its photo
        <View key={index} style={{ marginLeft: index && -space[2] }}>
          <Avatar
            name={person.name}
            imageUrl={person.avatarUrl}
            size={size}
            nameOnLongPress={nameOnLongPress}
          />
        </View>
      ))}
    </View>
  );
}
