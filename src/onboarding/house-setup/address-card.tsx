/*
 * Draws a white card with the two lines of a picked address and, when the window is tall enough
 * for the text size in use, a city picture above them with a tag naming suburb and state. The card
 * keeps no state: what it shows comes from the address parts, and the window is measured on each
 * render, so turning the device can add or drop the picture.
 */
import { Image, StyleSheet, useWindowDimensions, View } from 'react-native';
import { line1, line2, type PickedAddress } from '@/core/address';
import { GLYPH } from '@/first-run/setup-chrome';
import { EDGE, Glyph24, MARIGOLD, MUTED, SUNK, T, WHITE } from '@/first-run/story-kit';
import { textScale } from '@/ui/base/scaled-text';

const CITY = require('../../../assets/onboarding/sydney.jpg');

/** Below this height (in texts of usual size) the picture would push the question under it out of sight. */
const LOW_WINDOW = 600;

/** Where the new house stands. */
export function AddressCard({ address: { parts } }: { address: PickedAddress }) {
  // Divided by the text scale below, so larger text counts like a lower window: 800 at a scale of
  // 1.5 is 533, and the picture goes.
  const { height } = useWindowDimensions();
  // Empty parts are dropped before the join, so a suburb without a state leaves no stray comma.
  // With neither, the tag is left out and the picture stays.
  const place = [parts.suburb, parts.state].filter(Boolean).join(', ');
  return (
    <View style={styles.card}>
      {height / textScale() >= LOW_WINDOW && (
        <>
          <Image source={CITY} alt="" fadeDuration={0} resizeMode="cover" style={styles.photo} />
          {place !== '' && (
            <View style={styles.place}>
              <Glyph24 d={GLYPH.pin} size={14} color={MARIGOLD} fill={MARIGOLD} />
              <T size={13} line={18} weight="600" numberOfLines={1} style={{ flexShrink: 1 }}>
                {place}
              </T>
            </View>
          )}
        </>
      )}
      <View style={{ padding: 16 }}>
        <T size={13} line={18} color={MUTED} grows>
          Your address is
        </T>
        <T size={17} line={23} weight="700" grows style={{ marginTop: 2 }}>
          {line1(parts)}
        </T>
        <T size={15} line={21} color={MUTED} grows>
          {line2(parts)}
        </T>
      </View>
    </View>
  );
}

/**
 * The tag starts at 64 and is 28 high, so it ends at 92: 12 above the lower edge of the 104 high
 * photo, the same gap as at its left.
 */
const styles = StyleSheet.create({
  card: {
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: EDGE,
    borderRadius: 20,
    backgroundColor: WHITE,
  },
  photo: { width: '100%', height: 104, backgroundColor: SUNK },
  place: {
    position: 'absolute',
    left: 12,
    top: 64,
    maxWidth: '90%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    height: 28,
    paddingHorizontal: 10,
    borderRadius: 14,
    backgroundColor: WHITE,
  },
});
