/*
 * Shows the first few people as overlapping faces and the rest as a number. To a screen reader the
 * whole row is one image described by the names passed in, so people beyond the limit must be in
 * that text too.
 */
import { View } from 'react-native';
import { Row } from '../base/row';
import { colors, radius, ringWidth, space } from '../base/tokens';
import { Text } from '../text/text';
import { FaceAvatar } from './face-avatar';
import { faceTip, type PersonFace } from './faces';

type OwnerFacesProps = {
  people: readonly PersonFace[];
  /** All of them, for a screen reader. */
  names: string;
  max?: number;
};

/** Small faces, each a little over the one before, and how many more there are. */
export function OwnerFaces({ people, names, max = 3 }: OwnerFacesProps) {
  // Five people with a max of 3 leave 2, shown as +2; two people give -1, and no number is drawn.
  const more = people.length - max;
  // The ring in the card's colour parts a face from the one it overlaps.
  return (
    <Row accessible role="img" aria-label={names}>
      {people.slice(0, max).map((person, index) => (
        <View
          key={person.id}
          style={{
            marginLeft: index > 0 ? -space[1] : 0,
            borderRadius: radius.full,
            borderWidth: ringWidth,
            borderColor: colors.card,
          }}
        >
          <FaceAvatar face={person} size="xs" nameOnLongPress={faceTip(person)} />
        </View>
      ))}
      {more > 0 && (
        <Text variant="micro" color={colors.textMuted} style={{ marginLeft: space[1] }}>
          +{more}
        </Text>
      )}
    </Row>
  );
}
