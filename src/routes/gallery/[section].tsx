import { Redirect, useLocalSearchParams } from 'expo-router';
import type { Gallery as GalleryComponent } from '@/ui/gallery';

// For development and tests. The app that people install on their phones is built without it.
const Gallery: typeof GalleryComponent | null =
  __DEV__ || process.env.EXPO_OS === 'web' ? require('@/ui/gallery').Gallery : null;

export default function GalleryRoute() {
  const { section } = useLocalSearchParams<{ section: string }>();
  return Gallery ? <Gallery section={section} /> : <Redirect href="/" />;
}
