/*
 * Draws a person's face as a button that shows a tick while selected, and can let the name slide
 * out beside it. It keeps no state: the parent owns both `selected` and `revealed` and changes
 * them in answer to `onPress`.
 */
import { View, type ViewStyle } from 'react-native';
import { avatarSize, colors, control, pressedOpacity, space } from '../base/tokens';
import { ChosenTick } from '../controls/chosen-tick';
import { Press } from '../controls/press';
import { FaceAvatar } from './face-avatar';
import { faceTip, type PersonFace } from './faces';
import { RevealLabel } from './reveal-label';

type FaceButtonProps = {
  person: PersonFace;
  selected: boolean;
  onPress: () => void;
  /** With a word on it, the name can slide out beside the face. */
  revealed?: boolean;
};

/** A face to pick. */
export function FaceButton({ person, selected, onPress, revealed }: FaceButtonProps) {
  // `||` makes an empty label fall back to the name, so the button isn't left without a spoken
  // one. `revealed` has three states: undefined leaves the name out, false keeps it there but
  // closed, and true opens it and adds a margin after it.
  return (
    <Press
      label={person.label || person.name}
      onPress={onPress}
      selected={selected}
      style={{ flexDirection: 'row', alignItems: 'center' }}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <View style={faceSlot}>
        <View style={faceSquare}>
          <FaceAvatar face={person} nameOnLongPress={faceTip(person)} />
          {selected && <ChosenTick />}
        </View>
      </View>
      {revealed !== undefined && (
        <View style={{ marginRight: revealed ? space[2] : 0 }}>
          <RevealLabel open={revealed} text={person.name} color={colors.text} />
        </View>
      )}
    </Press>
  );
}

/** How far a face lies inside its target. */
export const FACE_MARGIN = (control.target - avatarSize.sm) / 2;

/** A target large enough for a finger. */
export const faceSlot: ViewStyle = {
  width: control.target,
  height: control.target,
  alignItems: 'center',
  justifyContent: 'center',
};

/**
 * The square sits centred in `faceSlot` and holds both face and tick, so the tick is placed
 * against this box and not the wider touch target.
 */
export const faceSquare: ViewStyle = {
  width: control.buttonSm,
  height: control.buttonSm,
  alignItems: 'center',
  justifyContent: 'center',
};
