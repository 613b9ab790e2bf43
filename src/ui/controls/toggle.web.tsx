/*
 * Builds the switch from a `Press` with the switch role and a round thumb inside it. It holds no
 * state: a press reports the opposite of `value`, and the thumb moves once the caller passes that
 * back.
 */
import { View } from 'react-native';
import { colors, elevation, radius } from '../base/tokens';
import { Press } from './press';
import type { ToggleProps } from './toggle';

const WIDTH = 44;
const HEIGHT = 26;
/**
 * Made up of the 1 px border and a padding of `EDGE - 1`, 2 px.
 */
const EDGE = 3;

/** The app's on/off switch, drawn here because browsers have none. */
export function Toggle({ label, value, onValueChange, disabled }: ToggleProps) {
  // 26 - 6 = 20 across; switched on, its left margin is 44 - 6 - 20 = 18.
  const thumb = HEIGHT - 2 * EDGE;
  return (
    <Press
      label={label}
      role="switch"
      selected={value}
      disabled={disabled}
      onPress={() => onValueChange(!value)}
      reach={9}
      style={{
        width: WIDTH,
        height: HEIGHT,
        padding: EDGE - 1,
        borderWidth: 1,
        borderColor: value ? colors.text : colors.textFaint,
        borderRadius: radius.full,
        backgroundColor: value ? colors.text : colors.borderStrong,
        opacity: disabled ? 0.4 : 1,
      }}
    >
      <View
        style={[
          {
            width: thumb,
            height: thumb,
            marginLeft: value ? WIDTH - 2 * EDGE - thumb : 0,
            borderRadius: radius.full,
            backgroundColor: colors.card,
          },
          elevation.raised,
        ]}
      />
    </Press>
  );
}
