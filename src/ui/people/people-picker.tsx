/*
 * Shows people as a line of faces and marks those whose ids are selected; it holds no selection
 * itself, so a press changes nothing until the caller passes a new list.
 */
import { FaceButton } from './face-button';
import { FaceLine } from './face-line';
import type { PersonFace } from './faces';

type PeoplePickerProps = {
  people: readonly PersonFace[];
  selected: readonly string[];
  onToggle: (id: string) => void;
  inset?: number;
};

/** Any number of people. */
export function PeoplePicker({ people, selected, onToggle, inset }: PeoplePickerProps) {
  return (
    <FaceLine inset={inset}>
      {people.map((person) => (
        <FaceButton
          key={person.id}
          person={person}
          selected={selected.includes(person.id)}
          onPress={() => onToggle(person.id)}
        />
      ))}
    </FaceLine>
  );
}
