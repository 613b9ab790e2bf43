import { useSyncExternalStore } from 'react';
import { rilvaPage } from '@/core/diagnostics/trail';
import { settings } from '@/core/settings';
import { plainStore } from '@/platform/plain-store';
import { createStatisticsClient } from '@/platform/statistics-kit';
import { createAnalytics } from './analytics';
import { isNewAccount, regionFromLocale, routePattern } from './names';
import { DEVICE_PROPS, filterOutgoing, type UsageEvent, type UsageProps } from './usage-events';

const CHOICE_KEY = 'hovi:usage-stats:v1';

const analytics = createAnalytics({
  projectKey: settings.statisticsUrl ? (settings.statisticsKey ?? '') : '',
  makeClient: (key, sendingAllowed) =>
    createStatisticsClient({
      key,
      host: settings.statisticsUrl!,
      deviceProps: DEVICE_PROPS,
      beforeSend: (event) => filterOutgoing(event, sendingAllowed()),
      sendingAllowed,
    }),
  readChoice: () => plainStore.getItem(CHOICE_KEY),
  writeChoice: (choice) => plainStore.setItem(CHOICE_KEY, choice),
  region: phoneRegion,
});

/** Whether this build can send statistics at all. */
export const usageStatsConfigured = analytics.configured;

/** Called once, at start-up; until then everything recorded waits. */
export const initAnalytics = (): void => void analytics.start();

export const track = <Event extends UsageEvent>(event: Event, props?: UsageProps<Event>): void =>
  analytics.track(event, props);

/** A screen was opened; the feedback trail follows it too, whatever the user's choice. */
export function trackScreen(segments: readonly string[]): void {
  const name = routePattern(segments);
  rilvaPage(name);
  analytics.screen(name);
}

/** Events carry the user's id and nothing else about them. */
export const setAnalyticsUser = (userId: string | null): void => analytics.setUser(userId);

export function trackSignIn(
  method: 'apple' | 'google' | 'email',
  user: { created_at?: string; last_sign_in_at?: string },
): void {
  track(isNewAccount(user) ? 'signed_up' : 'signed_in', { method });
}

/** The user's choice; null until it has been read. */
export const useUsageStats = (): boolean | null =>
  useSyncExternalStore(analytics.subscribe, analytics.isEnabled, analytics.isEnabled);

export const setUsageStats = (on: boolean): Promise<void> => analytics.setEnabled(on);

function phoneRegion(): string | null {
  try {
    return regionFromLocale(Intl.DateTimeFormat().resolvedOptions().locale);
  } catch {
    return null;
  }
}
