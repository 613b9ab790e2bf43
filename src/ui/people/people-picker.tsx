import { View } from 'react-native';
import type { NameOf } from '@/money/person-labels';
import { FACE_MARGIN, FaceButton } from './face-button';
import { FaceLine } from './face-line';
import { FEW_FACES, type PersonFace } from './faces';
import { PeopleChips } from './people-chips';

type PeoplePickerProps = {
  people: readonly PersonFace[];
  /** "You", or the short name. */
  labelOf: NameOf;
  selected: readonly string[];
  onToggle: (id: string) => void;
};

/** Any number of people. */
export function PeoplePicker(props: PeoplePickerProps) {
  const { people, selected, onToggle } = props;
  if (people.length > FEW_FACES) return <PeopleChips {...props} />;
  return (
    <View style={{ marginLeft: -FACE_MARGIN }}>
      <FaceLine>
        {people.map((person) => (
          <FaceButton
            key={person.id}
            person={person}
            selected={selected.includes(person.id)}
            onPress={() => onToggle(person.id)}
          />
        ))}
      </FaceLine>
    </View>
  );
}
