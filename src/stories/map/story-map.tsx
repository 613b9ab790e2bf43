/*
 * Draws a map of payments between the sample people, with arrows, amount pills, names and faces.
 * The layout and the spoken sentence are worked out from the transfers alone, and width then only
 * scales the result. The parent animates the map by raising shown, which switches on each arrow
 * together with its pill. To a screen reader the whole map is one image described by the sentence.
 */
import { useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Text as SvgText } from 'react-native-svg';
import { personName } from '@/first-run/demo';
import { Appear, Face, type FaceKey, INK, MUTED, money, T, WHITE } from '@/first-run/story-kit';
import { fitName, MAP_FACE_R, type MapTransfer, mapColors, mapLayout, mapSentence } from '@/settle';
import { svgFonts } from '@/ui/text/svg-fonts';
import { Arrow } from './arrow';

/** Told apart at a glance, and fitting to the faces. */
const RECEIVER_COLORS: Readonly<Record<string, string>> = { kelu: '#BD6700', you: '#2D6AC1' };

const nameOf = (key: string) => personName(key) || key;

type StoryMapProps = {
  transfers: readonly (MapTransfer & { from: FaceKey; to: FaceKey })[];
  width: number;
  /** How many arrows are drawn, counted from the first transfer. */
  shown: number;
};

/** Who of the sample people pays whom, drawn arrow by arrow. */
export function StoryMap({ transfers, width, shown }: StoryMapProps) {
  // Depends on the identity of transfers: a caller that builds a new array on each render has the
  // layout worked out again each time. Changes to shown or width reuse it.
  const { layout, sentence } = useMemo(() => {
    const colorOf = mapColors(transfers, (key) => RECEIVER_COLORS[key], WHITE);
    return {
      layout: mapLayout(transfers, { money, color: (key) => colorOf.get(key) ?? INK, ground: WHITE }),
      sentence: mapSentence(transfers, nameOf, money),
    };
  }, [transfers]);
  // The viewBox scales what is inside the Svg, but pills and faces are plain views and need this
  // factor by hand. If a layout 400 wide is shown at 300, the scale is 0.75 and a pill at x 100
  // lands at 75.
  const scale = width / layout.width;
  const height = layout.height * scale;

  // Pills and arrows are paired by index, so both lists must keep the same order and length. Faces
  // come last and so lie over the line ends.
  return (
    <View accessible role="img" aria-label={sentence} style={{ width, height }}>
      <Svg width={width} height={height} viewBox={`0 0 ${layout.width} ${layout.height}`}>
        {layout.arrows.map(({ d, head, color }, index) => (
          <Arrow key={d} d={d} head={head} color={color} on={index < shown} />
        ))}
        {layout.nodes.map(({ id, labelX, labelY, anchor }) => (
          <SvgText
            key={id}
            x={labelX}
            y={labelY}
            fill={id === 'you' ? INK : MUTED}
            fontSize={12}
            {...(id === 'you' ? svgFonts.semibold : svgFonts.regular)}
            textAnchor={anchor}
          >
            {fitName(nameOf(id))}
          </SvgText>
        ))}
      </Svg>
      {layout.pills.map(({ x, y, w, h, text, fill, ink }, index) => (
        <Appear
          key={layout.arrows[index]!.d}
          on={index < shown}
          style={[
            styles.pill,
            { left: x * scale, top: y * scale, width: w * scale, height: h * scale, backgroundColor: fill },
          ]}
        >
          <T size={11 * scale} line={14 * scale} weight="700" color={ink}>
            {text}
          </T>
        </Appear>
      ))}
      {layout.nodes.map(({ id, x, y }) => (
        <Face
          key={id}
          who={id as FaceKey}
          size={2 * MAP_FACE_R * scale}
          ring={WHITE}
          style={{ position: 'absolute', left: (x - MAP_FACE_R) * scale, top: (y - MAP_FACE_R) * scale }}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { position: 'absolute', alignItems: 'center', justifyContent: 'center', borderRadius: 999 },
});
