import { crashReportingOn } from '@/core/crash-reports';
import { crashKit } from '@/platform/crash-kit';

type Data = Record<string, unknown>;

/** Leaves a crumb, so that somebody stuck between sign-in and the first screen can be followed. */
export function traceSignIn(message: string, data?: Data): void {
  if (crashReportingOn) crashKit?.addBreadcrumb({ category: 'sign-in', level: 'info', message, data });
}

/** The same crumb, and a message of its own. */
export function reportSignIn(message: string, data?: Data): void {
  if (!crashReportingOn) return;
  traceSignIn(message, data);
  crashKit?.captureMessage(message, {
    level: 'info',
    tags: { flow: 'sign-in', platform: 'android' },
    extra: data,
  });
}
