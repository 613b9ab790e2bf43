import type { StyleProp, ViewStyle } from 'react-native';
import { Glyph } from './glyph';
import { type IconName, iconGlyphs, isIconName } from './icon-glyphs';

export type { IconName };
export { isIconName };

type IconProps = {
  name: IconName;
  size: number;
  color: string;
  style?: StyleProp<ViewStyle>;
};

/** An interface icon. A name from data goes through `isIconName` first; an unknown one would draw nothing. */
export function Icon({ name, size, color, style }: IconProps) {
  return (
    <Glyph glyph={isIconName(name) ? iconGlyphs[name] : undefined} size={size} color={color} style={style} />
  );
}
