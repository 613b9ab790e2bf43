import type { PostHog, PostHogOptions } from 'posthog-react-native';

type BeforeSend = Extract<NonNullable<PostHogOptions['before_send']>, (...args: never[]) => unknown>;

/** A client of the usage-statistics service that collects nothing by itself but the app's starts and updates. */
export function createStatisticsClient({
  key,
  host,
  deviceProps,
  beforeSend,
  sendingAllowed,
}: {
  key: string;
  host: string;
  /** The only properties of the app and the phone that go with events. */
  deviceProps: readonly string[];
  beforeSend: BeforeSend;
  sendingAllowed: () => boolean;
}) {
  // Builds without the service don't carry its kit: the bundler sees that only where the setting is named in full.
  const kit = process.env.EXPO_PUBLIC_STATISTICS_URL
    ? (require('posthog-react-native') as typeof import('posthog-react-native'))
    : null;
  if (!kit) throw new Error('This build has no usage statistics.');
  /** What the kit has recorded before the user said no is never sent. */
  class Client extends kit.PostHog {
    override fetch(...request: Parameters<PostHog['fetch']>) {
      if (sendingAllowed()) return super.fetch(...request);
      return Promise.resolve({ status: 200, text: async () => '{}', json: async () => ({}) });
    }
  }
  return new Client(key, {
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
