import { Redirect, useLocalSearchParams } from 'expo-router';
import type { Gallery as GalleryComponent } from '@/ui/gallery';

// For development and tests. Builds for phones, and for another backend than this machine's, are without it.
const Gallery: typeof GalleryComponent | null =
  __DEV__ || (process.env.EXPO_OS === 'web' && !process.env.EXPO_PUBLIC_BACKEND_URL)
    ? require('@/ui/gallery').Gallery
    : null;

export default function GalleryRoute() {
  const { section } = useLocalSearchParams<{ section: string }>();
  return Gallery ? <Gallery section={section} /> : <Redirect href="/" />;
}
