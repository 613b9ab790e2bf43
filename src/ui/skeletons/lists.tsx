/*
 * Placeholders for lists, built from rows that have something round or square in front, one or two
 * lines of text, and in some lists an amount at the end. The row number is the key and also picks
 * the widths of the bars, so rows differ from their neighbours but stay the same from one render
 * to the next. The panel version only wraps the plain rows and asks for their inner padding.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Row } from '../base/row';
import { avatarSize, colors, control, PAGE_PAD, radius, space } from '../base/tokens';
import { Group } from '../lists/group';
import { ghostGrey, Skeleton, SkeletonCircle } from '../states/skeleton';
import { lineWidth, rows, SKELETON_TONES } from './looks';
import { FigureBar, SkeletonTextLine, TwoLines } from './text-line';

type SkeletonRowsProps = {
  count?: number;
  /** The size of what leads each row; 0 for nothing. */
  avatar?: number;
  /**
   * Ends each row with a bar in place of a figure.
   */
  amount?: boolean;
  /** Padded for a panel that is drawn around the rows. */
  grouped?: boolean;
  /** Each row on a card of its own. */
  carded?: boolean;
  /** A tile leads the row, and not a face. */
  tile?: boolean;
  style?: StyleProp<ViewStyle>;
};

/**
 * With `avatar` 0 the text moves to the row's start, since neither tile nor disc is drawn.
 * `grouped` and `carded` give the same side padding, but only `carded` adds the border, ground and
 * gap of a card.
 */
export function SkeletonRows({
  count = 3,
  avatar = avatarSize.sm,
  amount = false,
  grouped = false,
  carded = false,
  tile = false,
  style,
}: SkeletonRowsProps) {
  return (
    <View style={style}>
      {rows(count).map((i) => (
        <Row
          key={i}
          style={[
            {
              minHeight: control.row,
              paddingVertical: space[3],
              paddingHorizontal: grouped || carded ? space[4] : 0,
              gap: space[3],
            },
            carded && card,
          ]}
        >
          {avatar > 0 &&
            (tile ? (
              <Skeleton width={avatar} height={avatar} radius={radius.sm} tone={SKELETON_TONES.block} />
            ) : (
              <SkeletonCircle size={avatar} tone={SKELETON_TONES.disc} />
            ))}
          <TwoLines i={i} />
          {amount && <FigureBar i={i} />}
        </Row>
      ))}
    </View>
  );
}

/**
 * Shared by the carded rows and read only when they render, so it may stand below the component
 * that uses it.
 */
const card: ViewStyle = {
  marginBottom: space[2],
  borderWidth: 1,
  borderColor: colors.hairline,
  borderRadius: radius.md,
  backgroundColor: colors.card,
};

/** Expenses. */
export function SkeletonFeed({ count = 4, style }: { count?: number; style?: StyleProp<ViewStyle> }) {
  // The disc of 44 stands in a column of 55, so 11 stay free beside it before the row's own gap
  // begins.
  return (
    <View style={[{ paddingHorizontal: PAGE_PAD }, style]}>
      {rows(count).map((i) => (
        <Row key={i} style={{ gap: space[3], paddingVertical: space[3] }}>
          <View style={{ width: 55 }}>
            <SkeletonCircle size={44} tone={SKELETON_TONES.disc} />
          </View>
          <TwoLines i={i} gap={2} />
          <FigureBar i={i} />
        </Row>
      ))}
    </View>
  );
}

/**
 * `grouped`, `carded` and `tile` are left out: the panel sets the first itself and keeps the
 * defaults of the others.
 */
type SkeletonGroupProps = Pick<SkeletonRowsProps, 'count' | 'avatar' | 'amount' | 'style'>;

/** Rows in a panel. */
export function SkeletonGroup({ count = 3, avatar = avatarSize.md, amount, style }: SkeletonGroupProps) {
  // An `amount` that isn't given is passed on as undefined, and `SkeletonRows` then takes its
  // default, false.
  return (
    <Group style={style}>
      <SkeletonRows count={count} avatar={avatar} amount={amount} grouped />
    </Group>
  );
}

/**
 * `caption` puts a second, smaller line under each entry.
 */
type SkeletonChecklistProps = { count?: number; caption?: boolean; style?: StyleProp<ViewStyle> };

export function SkeletonChecklist({ count = 3, caption = false, style }: SkeletonChecklistProps) {
  // Both forms of the text take the free width beside the ring, so the rings stay in one column
  // whether or not there are captions.
  return (
    <View style={style}>
      {rows(count).map((i) => (
        <Row
          key={i}
          style={{ gap: space[3], minHeight: 48, paddingVertical: space[2], paddingHorizontal: space[4] }}
        >
          <Skeleton width={28} height={28} ink="transparent" style={ring} />
          {caption ? (
            <TwoLines i={i} gap={1} />
          ) : (
            <SkeletonTextLine
              step="body"
              width={lineWidth(i)}
              tone={SKELETON_TONES.disc}
              style={{ flex: 1 }}
            />
          )}
        </Row>
      ))}
    </View>
  );
}

/**
 * With the transparent `ink` inside, only this border shows, like a box that isn't ticked.
 */
const ring: ViewStyle = { borderWidth: 2, borderColor: ghostGrey(0.125) };
