/*
 * Wraps a row so that dragging it to the left uncovers a delete button at its right. The drag
 * alone deletes nothing: only a press on the button calls `onDelete`.
 */
import { type ReactNode, useRef } from 'react';
import { View } from 'react-native';
import ReanimatedSwipeable, { type SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';
import { colors, iconSize, radius } from '@/ui';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

export type SwipeToDeleteProps = {
  /** Names what goes. */
  label: string;
  onDelete: () => void;
  children: ReactNode;
};

/**
 * Half of this, 32, is how far the row must be drawn for it to stay open when let go. The button
 * of 36 is centred in it, with 14 free on either side.
 */
const ACTION_WIDTH = 64;

/** Draws the row aside to delete it. In a browser the button stands beside the row. */
export function SwipeToDelete({ label, onDelete, children }: SwipeToDeleteProps) {
  const row = useRef<SwipeableMethods>(null);
  const press = () => {
    // Comes before `onDelete`, so that the row does not stand open should its item stay in the
    // list.
    row.current?.close();
    onDelete();
  };
  return (
    <ReanimatedSwipeable
      ref={row}
      friction={2}
      rightThreshold={ACTION_WIDTH / 2}
      overshootRight={false}
      renderRightActions={() => (
        <View style={{ width: ACTION_WIDTH, alignItems: 'center', justifyContent: 'center' }}>
          <Press
            label={label}
            onPress={press}
            reach={4}
            style={{
              width: 36,
              height: 36,
              borderRadius: radius.full,
              backgroundColor: alpha(colors.negative, 0.12),
              alignItems: 'center',
              justifyContent: 'center',
            }}
            pressedStyle={{ opacity: 0.7 }}
          >
            <Icon name="trash-outline" size={iconSize.sm} color={colors.negative} />
          </Press>
        </View>
      )}
    >
      {children}
    </ReanimatedSwipeable>
  );
}
