/*
 * Builds a small figure from plain rounded boxes, without an image. The pieces overlap in one
 * colour and so read as one shape.
 */
import { View, type ViewStyle } from 'react-native';
import { rollingHash } from './person-colors';

/** Head and shoulders in one colour; the name decides whether with a bun, a band or a flat top. */
export function PersonGlyph({ name, size, color }: { name: string; size: number; color: string }) {
  // Variant 0 is the plain head. "abc" hashes to 108966, which leaves 2: the band.
  const variant = Math.abs(rollingHash(name, 33)) % 4;
  // Sizes are fractions of the whole, corners are not. At size 100 a width of 0.36 is 36 wide and
  // starts at 32, which centres it.
  const piece = (width: number, height: number, top: number, corners: ViewStyle) => (
    <View
      style={{
        position: 'absolute',
        left: (size * (1 - width)) / 2,
        top: size * top,
        width: size * width,
        height: size * height,
        backgroundColor: color,
        ...corners,
      }}
    />
  );
  // 0.18 is half the head's width and makes it round; 0.07 flattens the top.
  const headTop = size * (variant === 3 ? 0.07 : 0.18);
  return (
    <View aria-hidden style={{ width: size, height: size, pointerEvents: 'none' }}>
      {variant === 1 && piece(0.16, 0.16, 0.04, { borderRadius: size * 0.08 })}
      {variant === 2 && piece(0.468, 0.17, 0.1, { borderRadius: size * 0.085 })}
      {piece(0.36, 0.36, 0.18, {
        borderTopLeftRadius: headTop,
        borderTopRightRadius: headTop,
        borderBottomLeftRadius: size * 0.18,
        borderBottomRightRadius: size * 0.18,
      })}
      {piece(0.7, 0.5, 0.62, { borderTopLeftRadius: size * 0.21, borderTopRightRadius: size * 0.21 })}
    </View>
  );
}
