import type { ReactNode } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { colors, space } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Press, type PressProps } from '@/ui/controls/press';
import { ROW_MIN, TICK_SIZE } from './look';
import { RowHairline } from './row-hairline';
import { SwipeToDelete } from './swipe-to-delete';
import { useTickedFade } from './use-ticked-fade';

type TickRowProps = Omit<PressProps, 'children' | 'style' | 'pressedStyle'> & {
  /** What the item is called where it is deleted. */
  name: string;
  done: boolean;
  onDelete: () => void;
  tick: ReactNode;
  /** Its words, which step back once it is done. */
  children: ReactNode;
  /** Stands at the right. */
  aside?: ReactNode;
  /** Nothing follows in its card. */
  last: boolean;
};

const faint = { opacity: 0.5 };

/**
 * One thing of a list that people tick off together. The whole row can be pressed, and has a tick of its own. `busy`: it
 * is still on its way to the list.
 */
export function TickRow({ name, done, busy, onDelete, tick, children, aside, last, ...press }: TickRowProps) {
  const fade = useTickedFade(done);
  const asideBelow = useLargeLetters();
  return (
    <>
      <SwipeToDelete label={`Delete ${name}`} onDelete={onDelete}>
        <Press
          {...press}
          busy={busy}
          style={{
            minHeight: ROW_MIN,
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[3],
            paddingVertical: space[2],
            paddingLeft: space[4] + TICK_SIZE + space[3],
            paddingRight: space[4],
            backgroundColor: colors.card,
            // The card would cut off a focus ring around the row.
            outlineOffset: -2,
          }}
          pressedStyle={{ backgroundColor: colors.sunk }}
        >
          <Animated.View style={[{ flex: 1, minWidth: 0 }, busy ? faint : fade]}>
            {children}
            {asideBelow && <View style={{ alignSelf: 'flex-start' }}>{aside}</View>}
          </Animated.View>
          {!asideBelow && aside}
        </Press>
        {/* Over the row and not within it: one control must not hold another. */}
        <View
          style={{
            position: 'absolute',
            left: space[4],
            top: 0,
            bottom: 0,
            justifyContent: 'center',
            pointerEvents: 'box-none',
            ...(busy && faint),
          }}
        >
          {tick}
        </View>
      </SwipeToDelete>
      {!last && <RowHairline />}
    </>
  );
}
