/*
 * Picks one payer from a line of faces. Who pays belongs to the caller; whether the name shows is
 * kept here.
 */
import { useState } from 'react';
import { FaceButton } from './face-button';
import { FaceLine } from './face-line';
import type { PersonFace } from './faces';

type PayerPickerProps = {
  people: readonly PersonFace[];
  payerId: string | null | undefined;
  onChange: (id: string) => void;
  inset?: number;
};

/** Exactly one person, whose name a press shows and hides. */
export function PayerPicker({ people, payerId, onChange, inset }: PayerPickerProps) {
  // One flag serves the whole line, because just the chosen face reads it.
  const [named, setNamed] = useState(false);
  return (
    <FaceLine inset={inset}>
      {people.map((person) => {
        const chosen = person.id === payerId;
        return (
          <FaceButton
            key={person.id}
            person={person}
            selected={chosen}
            revealed={chosen && named}
            onPress={() => {
              // With Sam chosen, pressing Bo reports Bo and shows the name; pressing Bo again
              // hides it and reports nothing.
              setNamed(!chosen || !named);
              if (!chosen) onChange(person.id);
            }}
          />
        );
      })}
    </FaceLine>
  );
}
