import { View } from 'react-native';
import { control, Row, space, Text } from '@/ui';
import { Stepper } from '@/ui/form';
import { FaceAvatar, type PersonFace } from '@/ui/people';
import { assigneesOf, type LineState, unitsOf } from './line-state';
import { MAX_UNITS } from './measures';

type UnitSteppersProps = {
  people: readonly PersonFace[];
  state: LineState;
  quantity: number;
  onStep: (userId: string, delta: -1 | 1) => void;
};

/** How many pieces of a line everybody takes. */
export function UnitSteppers({ people, state, quantity, onStep }: UnitSteppersProps) {
  const owners = assigneesOf(state);
  const units = unitsOf(state) ?? [];
  const taken = units.reduce((total, count) => total + count, 0);
  return (
    <View style={{ gap: space[1] }}>
      {people.map((person) => {
        const value = units[owners.indexOf(person.id)] ?? 0;
        const spoken = person.label || person.name;
        return (
          <Row key={person.id} style={{ gap: space[3], minHeight: control.target }}>
            <FaceAvatar face={person} />
            {/* What tells two of one name apart stands at its end. */}
            <Text numberOfLines={2} style={{ flex: 1 }}>
              {person.name}
            </Text>
            <Stepper
              value={value}
              canLess={value > 0}
              canMore={taken < quantity && value < MAX_UNITS}
              lessLabel={`One fewer for ${spoken}`}
              moreLabel={`One more for ${spoken}`}
              onStep={(delta) => onStep(person.id, delta)}
            />
          </Row>
        );
      })}
    </View>
  );
}
