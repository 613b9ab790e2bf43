/*
 * Draws a text as a QR code in SVG: `drawSymbol` gives the dark modules as a path, and the view
 * box scales them to `size`.
 */
import { useMemo } from 'react';
import Svg, { Path, Rect } from 'react-native-svg';
import { colors } from '@/ui';
import { drawSymbol } from './qr-symbol';

type QRCodeProps = {
  value: string;
  size?: number;
  color?: string;
  background?: string;
  /** Modules of margin on each side. */
  quietZone?: number;
};

export function QRCode({
  value,
  size = 168,
  color = colors.text,
  background = colors.card,
  quietZone = 2,
}: QRCodeProps) {
  // Encoded again only for another value, not for a new size or color.
  const { side, path } = useMemo(() => drawSymbol(value), [value]);
  // Counted in modules: a side of 25 with a margin of 2 gives the view box "-2 -2 29 29", which
  // leaves the path's origin at the first module.
  const full = side + 2 * quietZone;
  return (
    <Svg width={size} height={size} viewBox={`${-quietZone} ${-quietZone} ${full} ${full}`}>
      <Rect x={-quietZone} y={-quietZone} width={full} height={full} fill={background} />
      <Path d={path} fill={color} />
    </Svg>
  );
}
