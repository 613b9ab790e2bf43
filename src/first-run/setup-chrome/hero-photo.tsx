/*
 * Draws a photo across the top of a screen, a dark gradient over its upper edge and, if the caller
 * passes a handler, a button to go back. The gradient and the button can also be used on their
 * own; both are positioned absolutely and add the safe area themselves, so their parent has to
 * begin at the very top of the screen.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type ImageSourcePropType, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { SpokenImage } from '@/ui/photos/spoken-image';
import { SUNK } from '../story-kit';
import { BackCircle } from './top-bar';

/** Keeps the status bar readable over a photo. */
export function TopShade() {
  const { top } = useSafeAreaInsets();
  return (
    <LinearGradient
      pointerEvents="none"
      colors={['rgba(0,0,0,0.35)', 'rgba(0,0,0,0)']}
      style={{ position: 'absolute', top: 0, left: 0, right: 0, height: top + 40 }}
    />
  );
}

/** The way back over a photo. */
export function PhotoBack({ onPress }: { onPress: () => void }) {
  const { top } = useSafeAreaInsets();
  // An inset of 47 puts the button at 55; with none, the minimum of 28 applies.
  return (
    <View style={{ position: 'absolute', left: 30, top: Math.max(top + 8, 28) }}>
      <BackCircle onPress={onPress} />
    </View>
  );
}

type HeroPhotoProps = {
  source: ImageSourcePropType;
  height: number;
  label: string;
  onBack?: () => void;
};

/** A photo across the top of a screen. */
export function HeroPhoto({ source, height, label, onBack }: HeroPhotoProps) {
  // Later children are drawn on top: the shade over the photo, the button over the shade.
  return (
    <View style={[styles.box, { height }]}>
      <SpokenImage source={source} label={label} fadeDuration={0} resizeMode="cover" style={styles.photo} />
      <TopShade />
      {onBack && <PhotoBack onPress={onBack} />}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
    backgroundColor: SUNK,
  },
  photo: { width: '100%', height: '100%' },
});
