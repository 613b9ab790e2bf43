/** The crash-report service's client kit, as far as the app uses it. */
export * as crashKit from '@sentry/react-native';
