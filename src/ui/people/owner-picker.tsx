/*
 * Lets the user give a receipt's line to some people or to everybody. The picker keeps no state:
 * what is selected follows from the owners passed in, and a press just reports to the caller, who
 * must pass the new owners back.
 */
import { View } from 'react-native';
import { colors, iconSize, pressedOpacity, radius } from '../base/tokens';
import { ChosenTick } from '../controls/chosen-tick';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { FaceButton, faceSlot, faceSquare } from './face-button';
import { FaceLine } from './face-line';
import type { PersonFace } from './faces';

type OwnerPickerProps = {
  people: readonly PersonFace[];
  /** Nobody means that all share it. */
  owners: readonly string[];
  onShared: () => void;
  /**
   * Called alike for choosing and for dropping a person; the caller finds out which from its own
   * list.
   */
  onToggle: (id: string) => void;
  /** It stands on a sunk ground. */
  onSunk?: boolean;
};

/** Whose a line of a receipt is. */
export function OwnerPicker({ people, owners, onShared, onToggle, onSunk = false }: OwnerPickerProps) {
  // Derived, not passed, so Shared and a person can't both be selected. Dropping the last owner
  // therefore selects Shared again.
  const shared = owners.length === 0;
  return (
    <FaceLine>
      <Press
        label="Shared"
        onPress={onShared}
        selected={shared}
        style={faceSlot}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <View
          style={[
            faceSquare,
            { borderRadius: radius.full, backgroundColor: onSunk ? colors.card : colors.sunk },
          ]}
        >
          <Icon name="people" size={iconSize.md} color={colors.textMuted} />
          {shared && <ChosenTick />}
        </View>
      </Press>
      {people.map((person) => (
        <FaceButton
          key={person.id}
          person={person}
          selected={owners.includes(person.id)}
          onPress={() => onToggle(person.id)}
        />
      ))}
    </FaceLine>
  );
}
