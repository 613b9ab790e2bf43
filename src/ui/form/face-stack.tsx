/*
 * Draws the first few faces in a row, each after the first pulled left over its neighbour, and
 * counts the rest in a small "+n". The whole stack is hidden from screen readers.
 */
import { View } from 'react-native';
import { colors, space } from '../base/tokens';
import type { PersonFace } from '../people';
import { FaceAvatar } from '../people/face-avatar';
import { Text } from '../text/text';

type FaceStackProps = { people: readonly PersonFace[]; max?: number };

/** Overlapping faces and how many more there are. The row that holds them speaks for them. */
export function FaceStack({ people, max = 4 }: FaceStackProps) {
  // With six people and a `max` of 4 this is 2, drawn as "+2". With four or fewer it is zero or
  // negative, and no count is drawn.
  const more = people.length - max;
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={{ flexDirection: 'row', alignItems: 'center' }}
    >
      {people.slice(0, max).map((person, index) => (
        <View key={person.id} style={{ marginLeft: index && -space[2] }}>
          <FaceAvatar face={person} ringColor={colors.bg} />
        </View>
      ))}
      {more > 0 && (
        <Text variant="micro" color={colors.textMuted} style={{ marginLeft: space[1] }}>
          +{more}
        </Text>
      )}
    </View>
  );
}
