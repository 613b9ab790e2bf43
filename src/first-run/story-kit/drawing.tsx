/*
 * Holds the small drawing parts of the stories: round portraits, a scaling frame, dashed lines and
 * single-path icons. They keep no state and draw purely from their props.
 */
import type { ReactNode } from 'react';
import { Image, type ImageStyle, type StyleProp, View } from 'react-native';
import Svg, { Line, Path } from 'react-native-svg';
import { FACE, type FaceKey } from './pictures';
import { DASH } from './tokens';

type FaceProps = { who: FaceKey; size: number; ring?: string; style?: StyleProp<ImageStyle> };

export function Face({ who, size, ring, style }: FaceProps) {
  // The ring is drawn inside `size`, since React Native counts borders into the width, so a ringed
  // face takes no more room.
  return (
    <Image
      source={FACE[who]}
      accessibilityIgnoresInvertColors
      alt=""
      style={[
        { width: size, height: size, borderRadius: size / 2 },
        ring !== undefined && { borderWidth: 2, borderColor: ring },
        style,
      ]}
    />
  );
}

type ScaledProps = { w: number; h: number; scale: number; children: ReactNode };

/** Shows a drawing of fixed size at another one; inside, all measures stay those of the drawing. */
export function Scaled({ w, h, scale, children }: ScaledProps) {
  // A transform doesn't change layout, so the outer box reserves the scaled size. Scaling works
  // from the centre, hence the offset: a width of 100 at 0.5 gives left −25, and the box from −25
  // to 75 shrinks to 0 to 50.
  return (
    <View style={{ width: w * scale, height: h * scale }}>
      <View
        style={{
          position: 'absolute',
          left: (w * scale - w) / 2,
          top: (h * scale - h) / 2,
          width: w,
          height: h,
          transform: [{ scale }],
        }}
      >
        {children}
      </View>
    </View>
  );
}

export function Dashed({ length, vertical = false }: { length: number; vertical?: boolean }) {
  const [width, height] = vertical ? [1, length] : [length, 1];
  // The line runs at 0.5 so that its stroke of 1 exactly fills the box, instead of losing half at
  // the edge.
  const end = vertical ? { x1: 0.5, y1: 0, x2: 0.5, y2: length } : { x1: 0, y1: 0.5, x2: length, y2: 0.5 };
  return (
    <Svg width={width} height={height}>
      <Line {...end} stroke={DASH} strokeWidth={1} strokeDasharray="3 3" />
    </Svg>
  );
}

type Glyph24Props = { d: string; size: number; color: string; stroke?: number; fill?: string };

/** One path from a 24-unit box, as a line or filled. */
export function Glyph24({ d, size, color, stroke = 2, fill = 'none' }: Glyph24Props) {
  // The stroke is measured in the 24-unit box and scales along: 2.2 at size 18 is drawn 1.65 wide.
  return (
    // Long texts beside it must not press it together.
    <Svg aria-hidden width={size} height={size} viewBox="0 0 24 24" style={{ flexShrink: 0 }}>
      <Path
        d={d}
        fill={fill}
        stroke={fill === 'none' ? color : undefined}
        strokeWidth={stroke}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </Svg>
  );
}
