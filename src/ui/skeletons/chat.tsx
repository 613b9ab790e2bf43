/*
 * Draws a conversation to come as grey bubbles, left for the others and right for the user. Each
 * row takes its side, width and number of lines from a fixed pattern that starts over when it runs
 * out, so the same props give the same picture on each render.
 */
import { type DimensionValue, type StyleProp, View, type ViewStyle } from 'react-native';
import { Row } from '../base/row';
import { avatarSize, radius, space, type } from '../base/tokens';
import { Skeleton, SkeletonCircle } from '../states/skeleton';
import { rows, SKELETON_TONES } from './looks';

/**
 * Sides alternate from the first row on, which is one of the others'.
 */
const BUBBLE_PATTERN: readonly { mine: boolean; width: DimensionValue; lines: number }[] = [
  { mine: false, width: '64%', lines: 2 },
  { mine: true, width: '46%', lines: 1 },
  { mine: false, width: '54%', lines: 1 },
  { mine: true, width: '58%', lines: 2 },
];

/** The corner that points to whoever speaks. */
const TAIL = 6;

type SkeletonChatProps = {
  count?: number;
  /**
   * A disc stands only beside bubbles on the left.
   */
  faces?: boolean;
  /** Only the others speak. */
  oneSided?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function SkeletonChat({ count = 3, faces = false, oneSided = false, style }: SkeletonChatProps) {
  return (
    <View style={[{ paddingVertical: space[4] }, style]}>
      {rows(count).map((i) => {
        // Row 5 takes entry 5 % 4 = 1, a bubble of one line at 46%. The remainder stays within 0
        // to 3, hence the `!`.
        const bubble = BUBBLE_PATTERN[i % BUBBLE_PATTERN.length]!;
        // With `oneSided` a bubble changes side, tone and tail, but keeps its width and height.
        const mine = bubble.mine && !oneSided;
        return (
          <Row
            key={i}
            style={{
              gap: space[2],
              alignItems: 'flex-end',
              justifyContent: mine ? 'flex-end' : 'flex-start',
              marginBottom: space[2],
            }}
          >
            {faces && !mine && <SkeletonCircle size={avatarSize.xs} tone={SKELETON_TONES.disc} />}
            <Skeleton
              width={bubble.width}
              height={type.body.lineHeight * bubble.lines + 2 * space[3]}
              radius={radius.md}
              tone={mine ? SKELETON_TONES.caption : SKELETON_TONES.block}
              style={mine ? { borderBottomRightRadius: TAIL } : { borderBottomLeftRadius: TAIL }}
            />
          </Row>
        );
      })}
    </View>
  );
}
