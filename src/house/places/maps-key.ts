import { Platform } from 'react-native';
import { settings } from '@/core/settings';

/** Of the maps vendor; empty where a build has none. */
export const GOOGLE_MAPS_KEY = settings.mapsKey ?? '';

/** What ties a request to the app that its key is bound to. Keys for websites need nothing of the kind. */
function mapsKeyHeadersFor(platform: string, certificate?: string): Record<string, string> {
  if (platform === 'ios') return { 'X-Ios-Bundle-Identifier': settings.appId };
  if (platform !== 'android') return {};
  return { 'X-Android-Package': settings.appId, ...(certificate && { 'X-Android-Cert': certificate }) };
}

export const mapsKeyHeaders = () => mapsKeyHeadersFor(Platform.OS);
