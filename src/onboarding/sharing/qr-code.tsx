import { useMemo } from 'react';
import Svg, { Path, Rect } from 'react-native-svg';
import { toQR } from 'toqr';
import { colors } from '@/ui/tokens';

/** The encoder's name for error correction level M: a seventh of the symbol may be unreadable. */
const LEVEL_M = 0;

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
  const { side, path } = useMemo(() => drawSymbol(value), [value]);
  const full = side + 2 * quietZone;
  return (
    <Svg width={size} height={size} viewBox={`${-quietZone} ${-quietZone} ${full} ${full}`}>
      <Rect x={-quietZone} y={-quietZone} width={full} height={full} fill={background} />
      <Path d={path} fill={color} />
    </Svg>
  );
}

/** The dark modules as one path of boxes, a box for each unbroken run in a row. */
export function drawSymbol(value: string): { side: number; path: string } {
  const modules = toQR(value, LEVEL_M);
  const side = Math.sqrt(modules.length);
  const boxes: string[] = [];
  for (let row = 0; row < side; row++) {
    for (let column = 0; column < side; column++) {
      const start = column;
      while (column < side && modules[row * side + column]) column++;
      if (column > start) boxes.push(`M${start} ${row}h${column - start}v1H${start}z`);
    }
  }
  return { side, path: boxes.join('') };
}
