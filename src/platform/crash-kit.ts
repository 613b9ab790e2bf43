/**
 * The crash-report service's client kit; null in builds without the service, which don't carry it at all. The
 * bundler sees that only where the setting is named in full.
 */
export const crashKit = process.env.EXPO_PUBLIC_CRASH_REPORTS_URL
  ? (require('@sentry/react-native') as typeof import('@sentry/react-native'))
  : null;
