import type { PostHogOptions } from 'posthog-react-native';

type BeforeSend = Extract<NonNullable<PostHogOptions['before_send']>, (...args: never[]) => unknown>;

/** A client of the usage-statistics service that collects nothing by itself but the app's starts and updates. */
export function createStatisticsClient({
  key,
  host,
  deviceProps,
  beforeSend,
}: {
  key: string;
  host: string;
  /** The only properties of the app and the phone that go with events. */
  deviceProps: readonly string[];
  beforeSend: BeforeSend;
}) {
  // Builds without the service don't carry its kit: the bundler sees that only where the setting is named in full.
  const kit = process.env.EXPO_PUBLIC_STATISTICS_URL
    ? (require('posthog-react-native') as typeof import('posthog-react-native'))
    : null;
  if (!kit) throw new Error('This build has no usage statistics.');
  return new kit.PostHog(key, {
    host,
    captureAppLifecycleEvents: true,
    enableSessionReplay: false,
    preloadFeatureFlags: false,
    disableRemoteFeatureFlags: true,
    disableSurveys: true,
    setDefaultPersonProperties: false,
    personProfiles: 'identified_only',
    disableGeoip: true,
    errorTracking: { autocapture: false },
    capturePushNotificationSubscriptions: false,
    capturePushNotificationOpened: false,
    customAppProperties: (props) =>
      Object.fromEntries(Object.entries(props).filter(([name]) => deviceProps.includes(name))),
    before_send: beforeSend,
  });
}
