import type { IconSvgObject } from '@hugeicons/core-free-icons/types';
import type { StyleProp, ViewStyle } from 'react-native';
import Svg, { Circle, Ellipse, Path, Rect } from 'react-native-svg';

const ELEMENTS: Record<string, typeof Path | typeof Circle | typeof Ellipse | typeof Rect | undefined> = {
  path: Path,
  circle: Circle,
  ellipse: Ellipse,
  rect: Rect,
};

type GlyphProps = {
  /** Without one, the drawing stays empty. */
  glyph: IconSvgObject | undefined;
  size: number;
  color: string;
  /** The set draws with 1.5. */
  strokeWidth?: number;
  style?: StyleProp<ViewStyle>;
};

/** A glyph of the icon set, mute as what it stands in speaks for it. The set holds its drawings as data on a grid of 24 units. */
export function Glyph({ glyph = [], size, color, strokeWidth, style }: GlyphProps) {
  return (
    <Svg
      aria-hidden
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      style={[{ flexShrink: 0 }, style]}
    >
      {glyph.map(([kind, attributes], index) => {
        const Element = ELEMENTS[kind];
        // biome-ignore lint/suspicious/noArrayIndexKey: the elements of a glyph never change places
        return Element && <Element key={index} {...drawn(attributes, color, strokeWidth)} />;
      })}
    </Svg>
  );
}

function drawn(attributes: IconSvgObject[number][1], color: string, strokeWidth: number | undefined) {
  const { key: _, ...rest } = attributes;
  const colored = Object.entries(rest).map(([name, value]) => [
    name,
    value === 'currentColor' ? color : value,
  ]);
  return {
    fill: 'none',
    ...Object.fromEntries(colored),
    ...(strokeWidth !== undefined && 'strokeWidth' in attributes && { strokeWidth }),
  };
}
