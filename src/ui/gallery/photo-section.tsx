/*
 * Wraps one inline picture in the lightbox; the thumbnail and the lightbox get the same address,
 * so the picture that opens is the one that was pressed.
 */
import { PhotoLightbox, radius, Screen, Text } from '@/ui';
import { SpokenImage } from '../photos/spoken-image';
import { PHOTO } from './photo';

export function PhotoSection() {
  return (
    <Screen topInset style={{ gap: 12 }}>
      <Text>Press the picture: pinch or double tap to zoom, tap once to leave.</Text>
      <PhotoLightbox uri={PHOTO} label="Open the picture of the hills">
        <SpokenImage
          source={{ uri: PHOTO }}
          style={{ height: 240, borderRadius: radius.md }}
          label="Hills at sunset"
        />
      </PhotoLightbox>
    </Screen>
  );
}
