import { Redirect } from 'expo-router';
import type { AskingSection as AskingSectionComponent } from '@/shell/gallery-sections/asking-section';

// Like the rest of the gallery, no part of the builds for users.
const AskingSection: typeof AskingSectionComponent | null =
  __DEV__ || (process.env.EXPO_OS === 'web' && !process.env.EXPO_PUBLIC_BACKEND_URL)
    ? require('@/shell/gallery-sections/asking-section').AskingSection
    : null;

export default function AskingRoute() {
  return AskingSection ? <AskingSection /> : <Redirect href="/" />;
}
