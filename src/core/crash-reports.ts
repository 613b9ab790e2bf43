import type { ComponentType } from 'react';
import { tidyReport, tidyStep } from '@/core/diagnostics/crash-notes';
import { rilvaError } from '@/core/diagnostics/trail';
import { settings } from '@/core/settings';
import { crashKit } from '@/platform/crash-kit';

const kit = settings.crashReportsUrl ? crashKit : null;

/** Whether anything goes to the crash-report service; without its address nothing does. */
export const crashReportingOn = kit !== null;

export const navigationIntegration = kit?.reactNavigationIntegration({ enableTimeToInitialDisplay: false });

/** Called once, before anything is drawn. */
export function initCrashReporting(): void {
  if (!kit || !navigationIntegration) return;
  kit.init({
    dsn: settings.crashReportsUrl!,
    sendDefaultPii: false,
    tracesSampleRate: 0.1,
    enableStallTracking: false,
    enableNativeFramesTracking: false,
    integrations: [navigationIntegration],
    beforeBreadcrumb: tidyStep,
    beforeSend: tidyReport,
    beforeSendTransaction: tidyReport,
  });
}

/** Goes round the app's outermost component. */
export const withCrashReports = <Props extends object>(root: ComponentType<Props>): ComponentType<Props> =>
  kit ? (kit.wrap(root as ComponentType<Record<string, unknown>>) as unknown as ComponentType<Props>) : root;

/** Names the user, by id alone, in later reports. */
export function setCrashUser(userId: string | null): void {
  kit?.setUser(userId ? { id: userId } : null);
}

/** For errors that the app has dealt with, but the maker should know of. */
export function reportHandled(error: unknown, tags?: Record<string, string>): void {
  rilvaError(error);
  kit?.captureException(error, tags ? { tags } : undefined);
}

/** Makes the native layer crash at once: the test in the settings. */
export function nativeCrash(): void {
  kit?.nativeCrash();
}
