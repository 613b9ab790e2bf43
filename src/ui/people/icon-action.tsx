/*
 * Draws an icon as a button and, while a finger holds it, its label in a bubble above. A long
 * press sets the one flag that shows the bubble, and the end of the press clears it. The bubble is
 * positioned absolutely, so it moves nothing around it when it comes and goes.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { colors, control, labelMax, pressedOpacity, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Text } from '../text/text';

type IconActionProps = { icon: ReactNode; label: string; onPress: () => void };

/** An icon to press; holding it tells what it does. */
export function IconAction({ icon, label, onPress }: IconActionProps) {
  const [labelled, setLabelled] = useState(false);
  // The bubble is hidden from screen readers because the button already carries the same label.
  return (
    <View>
      <Press
        label={label}
        onPress={onPress}
        onLongPress={() => setLabelled(true)}
        onPressOut={() => setLabelled(false)}
        style={styles.button}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        {icon}
      </Press>
      {labelled && (
        <View aria-hidden style={styles.above}>
          <View style={styles.bubble}>
            <Text variant="caption" color={colors.onInk} numberOfLines={1}>
              {label}
            </Text>
          </View>
        </View>
      )}
    </View>
  );
}

/**
 * The box above is as wide as a label may get, not as the button, and shares the button's right
 * edge, so a long label grows to the left. It takes no touches, since it covers whatever lies
 * there.
 */
const styles = StyleSheet.create({
  button: {
    width: control.target,
    height: control.target,
    alignItems: 'center',
    justifyContent: 'center',
  },
  above: {
    position: 'absolute',
    right: 0,
    bottom: '100%',
    width: labelMax,
    alignItems: 'flex-end',
    pointerEvents: 'none',
  },
  bubble: {
    paddingHorizontal: space[2],
    paddingVertical: space[1],
    borderRadius: radius.sm,
    backgroundColor: colors.text,
  },
});
