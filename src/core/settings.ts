import { defaultBackendUrl } from '@/platform/backend-address';

const text = (value: string | undefined) => value?.trim() || null;

const backendUrl = text(process.env.EXPO_PUBLIC_BACKEND_URL) ?? defaultBackendUrl();
const makerPage = `${backendUrl}/local/maker`;
/** A hosted service may do without. */
const socialPage = backendUrl.startsWith('https://') ? null : makerPage;
const mapsKey = text(process.env.EXPO_PUBLIC_MAPS_KEY);

/**
 * Everything that differs between builds, read once. Each value comes from the build's environment; without
 * one the app talks to the backend on this machine, and outside services stay off (null).
 * Names must be written out in full: the bundler puts the values in place of them.
 */
export const settings = {
  backendUrl,
  /** Names the project to the backend; it opens nothing by itself. */
  backendKey: text(process.env.EXPO_PUBLIC_BACKEND_KEY) ?? 'sb_publishable_local',
  /** OAuth client whose id tokens the backend accepts; without one the backend's own sign-in page serves. */
  googleClientId: text(process.env.EXPO_PUBLIC_GOOGLE_CLIENT_ID),
  crashReportsUrl: text(process.env.EXPO_PUBLIC_CRASH_REPORTS_URL),
  statisticsUrl: text(process.env.EXPO_PUBLIC_STATISTICS_URL),
  statisticsKey: text(process.env.EXPO_PUBLIC_STATISTICS_KEY),
  feedbackUrl: text(process.env.EXPO_PUBLIC_FEEDBACK_URL),
  feedbackKey: text(process.env.EXPO_PUBLIC_FEEDBACK_KEY),
  /** Where join links lead: the address of the app's browser version. */
  webOrigin: text(process.env.EXPO_PUBLIC_WEB_ORIGIN) ?? defaultBackendUrl(),
  /** The maker's pages; without them the local backend's stand in. */
  termsUrl: text(process.env.EXPO_PUBLIC_TERMS_URL) ?? `${backendUrl}/local/terms`,
  privacyUrl: text(process.env.EXPO_PUBLIC_PRIVACY_URL) ?? `${backendUrl}/local/privacy`,
  /** The maker's other pages, which the settings link to. */
  websiteUrl: text(process.env.EXPO_PUBLIC_WEBSITE_URL) ?? makerPage,
  instagramUrl: text(process.env.EXPO_PUBLIC_INSTAGRAM_URL) ?? socialPage,
  tiktokUrl: text(process.env.EXPO_PUBLIC_TIKTOK_URL) ?? socialPage,
  /** Where users write to; the stand-in belongs to nobody. */
  supportEmail: text(process.env.EXPO_PUBLIC_SUPPORT_EMAIL) ?? 'support@hovi.example',
  /** Opens the maps vendor's address search and map pictures. */
  mapsKey,
  /** Without a maps key the local backend's few sample addresses stand in. */
  placesUrl:
    text(process.env.EXPO_PUBLIC_PLACES_URL) ??
    (mapsKey ? 'https://places.googleapis.com' : `${backendUrl}/local/places`),
  geocoderUrl:
    text(process.env.EXPO_PUBLIC_GEOCODER_URL) ??
    (mapsKey ? 'https://nominatim.openstreetmap.org' : `${backendUrl}/local/places`),
  mapPicturesUrl: text(process.env.EXPO_PUBLIC_MAP_PICTURES_URL) ?? 'https://maps.googleapis.com',
  /** The app's name on the phone, to which its maps key may be bound. */
  appId: text(process.env.EXPO_PUBLIC_APP_ID) ?? 'app.hovi',
};
