import { rilvaError } from '@/core/diagnostics/trail';
import { settings } from '@/core/settings';
import { crashKit } from '@/platform/crash-kit';

/** Whether anything goes to the crash-report service; without its address nothing does. */
export const crashReportingOn = settings.crashReportsUrl !== null;

export const navigationIntegration = crashKit.reactNavigationIntegration({
  enableTimeToInitialDisplay: false,
});

/** Called once, before anything is drawn. */
export function initCrashReporting(): void {
  crashKit.init({
    dsn: settings.crashReportsUrl ?? undefined,
    sendDefaultPii: false,
    tracesSampleRate: 0.1,
    enableStallTracking: false,
    enableNativeFramesTracking: false,
    integrations: [navigationIntegration],
    enabled: crashReportingOn,
  });
}

/** Names the user, by id alone, in later reports. */
export function setCrashUser(userId: string | null): void {
  if (crashReportingOn) crashKit.setUser(userId ? { id: userId } : null);
}

/** For errors that the app has dealt with, but the maker should know of. */
export function reportHandled(error: unknown, tags?: Record<string, string>): void {
  rilvaError(error);
  if (crashReportingOn) crashKit.captureException(error, tags ? { tags } : undefined);
}

/** Makes the native layer crash at once: the test in the settings. */
export function nativeCrash(): void {
  if (crashReportingOn) crashKit.nativeCrash();
}
