/*
 * Lays the row and a delete button side by side, under the same props as the swiping variant, so
 * that `TickRow` can use either. The row takes the width that the button leaves, and a press calls
 * `onDelete` directly, with nothing to close first.
 */
import { View } from 'react-native';
import { colors, control, iconSize, Row, space } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import type { SwipeToDeleteProps } from './swipe-to-delete';

export type { SwipeToDeleteProps };

/** A mouse can't swipe and a keyboard neither: the button always shows. */
export function SwipeToDelete({ label, onDelete, children }: SwipeToDeleteProps) {
  return (
    <Row>
      <View style={{ flex: 1 }}>{children}</View>
      <Press
        label={label}
        onPress={onDelete}
        style={{
          width: control.target,
          height: control.target,
          marginLeft: -space[2],
          alignItems: 'center',
          justifyContent: 'center',
        }}
        pressedStyle={{ opacity: 0.7 }}
      >
        <Icon name="trash-outline" size={iconSize.sm} color={colors.textFaint} />
      </Press>
    </Row>
  );
}
