/*
 * Placeholders for whole pages or large parts of them, put together from the rows and text lines
 * of the neighbouring modules. Heights come mostly from the type scale and the control sizes, so
 * that little moves when the content takes their place. What a page may lack, such as a summary or
 * a title, is switched by a flag and then takes no room at all.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Row } from '../base/row';
import { avatarSize, control, radius, space, type } from '../base/tokens';
import { Card } from '../lists/card';
import { Skeleton } from '../states/skeleton';
import { SkeletonRows } from './lists';
import { lineWidth, rows, SKELETON_TONES } from './looks';
import { FigureBar, letterHeight, SkeletonTextLine } from './text-line';

/**
 * `count` is the number of cards; the chips are always drawn.
 */
type SkeletonInboxProps = { count?: number; summary?: boolean; heading?: boolean };

/** A summary, chips to narrow the list, and cards. */
export function SkeletonInbox({ count = 5, summary = true, heading = false }: SkeletonInboxProps) {
  // The cards lead with the smallest face used here and bring their own gaps, so the list needs no
  // panel around it.
  return (
    <View>
      {summary && (
        <View style={{ alignItems: 'center', paddingTop: 40, paddingBottom: 30 }}>
          <Skeleton width={132} height={78} radius={radius.md} tone={SKELETON_TONES.block} />
          <SkeletonTextLine step="title3" width={168} tone={SKELETON_TONES.title} />
          <SkeletonTextLine step="caption" width={120} style={{ marginTop: space[2] }} />
        </View>
      )}
      {heading && (
        <SkeletonTextLine step="micro" width={44} style={{ marginTop: space[7], marginBottom: space[2] }} />
      )}
      <Row style={{ marginBottom: space[3] }}>
        {CHIP_WIDTHS.map((width) => (
          <Skeleton
            key={width}
            width={width}
            height={control.chip}
            radius={radius.sm}
            tone={SKELETON_TONES.block}
            style={{ marginRight: space[2] }}
          />
        ))}
      </Row>
      <SkeletonRows count={count} avatar={avatarSize.xs} carded />
    </View>
  );
}

/**
 * The widths are also the keys of the chips, so each may occur only once.
 */
const CHIP_WIDTHS = [56, 84, 72, 92] as const;

/** A card of facts with their amounts. */
export function SkeletonCard({ lines = 4, style }: { lines?: number; style?: StyleProp<ViewStyle> }) {
  // The text takes the free width and the figure keeps its own, so the figures end at the card's
  // right edge. Row 0 has a line of 46% and a figure of 52.
  return (
    <Card style={style}>
      {rows(lines).map((i) => (
        <Row key={i} style={{ justifyContent: 'space-between', gap: space[4], paddingVertical: space[2] }}>
          <SkeletonTextLine step="body" width={lineWidth(i)} style={{ flex: 1 }} />
          <FigureBar i={i} step="body" />
        </Row>
      ))}
    </Card>
  );
}

/** The large figure of a page; `ink` lets it stand on a dark ground. */
export function SkeletonHero({ ink, style }: { ink?: string; style?: StyleProp<ViewStyle> }) {
  // The bar is only as high as the letters, 0.62 of the font size, but is centred in a box of the
  // full line height, so the real figure fits without a shift. Its corners grow with it: a height
  // of 32 would give a radius of 12.
  const height = letterHeight('display');
  return (
    <View style={[{ alignItems: 'center', gap: space[3] }, style]}>
      <View style={{ height: type.display.lineHeight, justifyContent: 'center' }}>
        <Skeleton
          width={160}
          height={height}
          radius={Math.round(height * 0.375)}
          tone={SKELETON_TONES.figure}
          ink={ink}
        />
      </View>
      <SkeletonTextLine step="caption" width={120} ink={ink} />
    </View>
  );
}

/**
 * `title` adds a wider gap and a darker line above the paragraph.
 */
type SkeletonTextProps = { lines?: number; title?: boolean; style?: StyleProp<ViewStyle> };

/** A paragraph, whose last line is short. */
export function SkeletonText({ lines = 3, title = false, style }: SkeletonTextProps) {
  // With 3 lines, rows 0 and 1 are full and row 2 gets 62%. A single line is also the last one, so
  // it is short; with 0 lines only the title can remain.
  return (
    <View style={style}>
      {title && (
        <SkeletonTextLine
          step="title3"
          width="56%"
          tone={SKELETON_TONES.title}
          style={{ marginBottom: space[2] }}
        />
      )}
      {rows(lines).map((i) => (
        <SkeletonTextLine key={i} step="body" width={i === lines - 1 ? '62%' : '100%'} />
      ))}
    </View>
  );
}
