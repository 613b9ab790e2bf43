/*
 * Draws the payments of a settle-up in two layers. Colours come first, then the layout that uses
 * them, and the sentence that a screen reader hears instead of the drawing. Arrows, amounts, names
 * and faces with initials go into an SVG measured in map units; photos and placeholders are views
 * laid over it. Both layers use the same scale, so a change to one has to be matched in the other.
 */
import { Fragment, useMemo, useState } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Path, Polygon, Rect, Text as SvgText } from 'react-native-svg';
import { formatCents } from '@/money/money';
import { faceInitials } from '@/money/person-labels';
import { Avatar, colors, personColor, space } from '@/ui';
import { svgFonts } from '@/ui/text/svg-fonts';
import { avatarOf, type SettlePeople } from '../people';
import { discInk, mapColors } from './map-colors';
import { MAP_FACE_R, MAP_WIDTH, type MapNode, mapLayout } from './map-layout';
import type { MapTransfer } from './map-order';
import { mapSentence, nameOnMap } from './map-words';

/**
 * Without `photoColor`, or where it gives null, a receiver falls back on their personal colour;
 * without `strong`, every name is muted.
 */
export type MapPeopleLookup = Pick<SettlePeople, 'label' | 'fullName' | 'photo' | 'placeholder'> & {
  photoColor?: (userId: string) => string | null;
  /** Whose name stands out. */
  strong?: (userId: string) => boolean;
};

/** Long names reach into the space that the map's card leaves at its sides. */
const ASIDE = space[4];

type MoneyMapProps = {
  transfers: readonly MapTransfer[];
  people: MapPeopleLookup;
  currency: string;
  /** Without it the map takes the width that it finds. */
  width?: number;
};

/** A settle-up as a picture: who pays whom, and how much. */
export function MoneyMap({ transfers, people, currency, width }: MoneyMapProps) {
  // 0 means not measured yet. The outer view already has its aspect ratio then, but nothing is
  // drawn inside it until `onLayout` reports a width. A `width` from the props wins over the
  // measured one.
  const [measured, setMeasured] = useState(0);
  const shown = width ?? measured;
  // Screen points for one map unit: a map 540 wide has a scale of 1.5, so a face of radius 21
  // becomes 63 across.
  const scale = shown / MAP_WIDTH;
  // Compared by identity: a caller that builds a new `people` or `transfers` on each render has
  // everything worked out again.
  const { layout, colorOf, sentence } = useMemo(() => {
    const money = (cents: number) => formatCents(cents, currency);
    const ofReceiver = mapColors(transfers, people.photoColor);
    return {
      layout: mapLayout(transfers, { money, color: (id) => ofReceiver.get(id) ?? colors.text }),
      // Somebody who both pays and receives has two nodes; the one on the paying side keeps the
      // personal colour.
      colorOf: ({ id, side }: MapNode) => (side === 'receiver' && ofReceiver.get(id)) || personColor(id).bg,
      sentence: mapSentence(transfers, people.fullName, money),
    };
  }, [transfers, people, currency]);
  const hasAvatar = ({ id }: MapNode) => Boolean(people.photo(id)) || people.placeholder(id);

  // The SVG is wider than the map by ASIDE on both sides, and its viewBox by ASIDE / scale, so one
  // unit still measures `scale` points and x = 0 stays at the outer view's left edge. The avatars
  // are placed from that edge, outside the negative margin. The check for a width above 0 also
  // keeps the viewBox from dividing by 0.
  return (
    <View
      accessible
      accessibilityRole="image"
      aria-label={sentence}
      onLayout={({ nativeEvent }) => setMeasured(Math.round(nativeEvent.layout.width))}
      style={{ width: width ?? '100%', aspectRatio: MAP_WIDTH / layout.height }}
    >
      {shown > 0 && (
        <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ pointerEvents: 'none' }}>
          <View style={{ marginHorizontal: -ASIDE }}>
            <Svg
              width={shown + 2 * ASIDE}
              height={layout.height * scale}
              viewBox={`${-ASIDE / scale} 0 ${MAP_WIDTH + (2 * ASIDE) / scale} ${layout.height}`}
            >
              {layout.arrows.map(({ color, d, head }) => (
                <Fragment key={d}>
                  <Path d={d} stroke={color} strokeWidth={1.6} strokeLinecap="round" fill="none" />
                  <Polygon points={head.join(' ')} fill={color} />
                </Fragment>
              ))}
              {layout.pills.map(({ x, y, w, h, text, fill, ink }, index) => (
                <Fragment key={layout.arrows[index]!.d}>
                  <Rect x={x} y={y} width={w} height={h} rx={h / 2} fill={fill} />
                  <SvgText
                    x={x + w / 2}
                    y={y + 14}
                    fill={ink}
                    fontSize={11}
                    {...svgFonts.bold}
                    textAnchor="middle"
                  >
                    {text}
                  </SvgText>
                </Fragment>
              ))}
              {layout.nodes.map((node) => (
                <Fragment key={`${node.side} ${node.id}`}>
                  {!hasAvatar(node) && (
                    <FaceDisc node={node} name={people.fullName(node.id)} fill={colorOf(node)} />
                  )}
                  <NodeLabel
                    node={node}
                    lines={nameOnMap(people.label(node.id))}
                    strong={people.strong?.(node.id) ?? false}
                  />
                </Fragment>
              ))}
            </Svg>
          </View>
          {layout.nodes.filter(hasAvatar).map((node) => (
            <View
              key={`${node.side} ${node.id}`}
              style={{
                position: 'absolute',
                left: (node.x - MAP_FACE_R) * scale,
                top: (node.y - MAP_FACE_R) * scale,
              }}
            >
              <Avatar {...avatarOf(people, node.id)} size={2 * MAP_FACE_R * scale} ringColor={colors.card} />
            </View>
          ))}
        </View>
      )}
    </View>
  );
}

/**
 * SVG text is placed by its baseline, so the initials go 4 below the middle to look centred.
 */
const FaceDisc = ({ node, name, fill }: { node: MapNode; name: string; fill: string }) => (
  <>
    <Circle cx={node.x} cy={node.y} r={MAP_FACE_R} fill={fill} />
    <SvgText
      x={node.x}
      y={node.y + 4}
      fill={discInk(fill)}
      fontSize={12}
      {...svgFonts.bold}
      textAnchor="middle"
    >
      {faceInitials(name)}
    </SvgText>
  </>
);

const LINE = 14;

/**
 * The lines are centred on `labelY`: one line stays there, two move up and down by 7, so 44 gives
 * 37 and 51. The anchor makes payers' names grow to the left and receivers' to the right, away
 * from the arrows.
 */
const NodeLabel = ({ node, lines, strong }: { node: MapNode; lines: string[]; strong: boolean }) =>
  lines.map((text, index) => (
    <SvgText
      key={text}
      x={node.labelX}
      y={node.labelY + LINE * (index - (lines.length - 1) / 2)}
      fill={strong ? colors.text : colors.textMuted}
      fontSize={12}
      {...(strong ? svgFonts.semibold : svgFonts.regular)}
      textAnchor={node.anchor}
    >
      {text}
    </SvgText>
  ));
