/*
 * Lays the scanner's frame over the picture: a dark layer with a hole, an optional pale veil in
 * the hole, the sweep, and the corner brackets. All of them take their place from the same frame,
 * so they line up.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path, Rect } from 'react-native-svg';
import { colors, radius } from '@/ui';
import { BRACKET_STROKE, bracketPath, ScanSweep } from '@/ui/working';
import type { ScanFrame } from './scan-frame';

type ScanOverlayProps = {
  frame: ScanFrame;
  sweeping: boolean;
  /** A veil in the frame, for the live picture. */
  pale: boolean;
};

/** Darkens all but the frame, and marks its corners. */
export function ScanOverlay({ frame, sweeping, pale }: ScanOverlayProps) {
  const { width, height, x, y, w, h } = frame;
  // The outline of the whole window. Drawn in one path with the frame under the even-odd rule, the
  // area inside both outlines stays unfilled, which makes the hole.
  const window = `M 0 0 H ${width} V ${height} H 0 Z`;
  // Touches pass through to what lies beneath. The brackets have an Svg of their own after the
  // sweep, so that they are drawn on top of it.
  return (
    <View aria-hidden style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <Svg width={width} height={height}>
        <Path d={`${window} ${roundedPath(frame)}`} fill="#000000" fillOpacity={0.4} fillRule="evenodd" />
        {pale && <Rect x={x} y={y} width={w} height={h} rx={radius.md} fill="#ffffff" fillOpacity={0.12} />}
      </Svg>
      <ScanSweep
        width={w}
        height={h}
        radius={radius.md}
        sweeping={sweeping}
        style={{ position: 'absolute', left: x, top: y }}
      />
      <Svg width={width} height={height} style={StyleSheet.absoluteFill}>
        <Path
          d={bracketPath(frame, radius.md)}
          fill="none"
          stroke={colors.onInk}
          strokeWidth={BRACKET_STROKE}
          strokeLinecap="round"
          strokeLinejoin="round"
        />
      </Svg>
    </View>
  );
}

/**
 * Runs clockwise from just right of the top left corner. Each straight side stops one radius short
 * of its corner, and a quarter arc leads into the next side.
 */
function roundedPath({ x, y, w, h }: ScanFrame): string {
  const r = radius.md;
  const corner = (toX: number, toY: number) => `A ${r} ${r} 0 0 1 ${toX} ${toY}`;
  return [
    `M ${x + r} ${y} H ${x + w - r} ${corner(x + w, y + r)}`,
    `V ${y + h - r} ${corner(x + w - r, y + h)}`,
    `H ${x + r} ${corner(x, y + h - r)}`,
    `V ${y + r} ${corner(x + r, y)} Z`,
  ].join(' ');
}
