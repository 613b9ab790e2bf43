/*
 * Gives the words for feedback types and statuses, and builds the text that names app and phone. A
 * code that is not in the tables gets a general label instead of an error.
 */
import type { FeedbackType } from './client';

export const FEEDBACK_TYPES: { key: FeedbackType; label: string }[] = [
  { key: 'bug', label: 'Bug' },
  { key: 'feature', label: 'Feature' },
  { key: 'idea', label: 'Idea' },
];

const STATUS_LABELS: Readonly<Record<string, string>> = {
  new: 'Received',
  planned: 'Planned',
  in_progress: 'Being worked on',
  shipped: 'Done',
  closed: 'Closed',
  wont_build: 'Won’t be built',
};

/**
 * Own keys alone count, so a status such as "constructor" cannot pick up something that objects
 * inherit.
 */
export const statusLabel = (status: string) =>
  Object.hasOwn(STATUS_LABELS, status) ? STATUS_LABELS[status]! : 'Received';

export const typeLabel = (type: string) =>
  FEEDBACK_TYPES.find(({ key }) => key === type)?.label ?? 'Feedback';

/** What a report says about the app and the phone it came from. */
export function userAgent(
  version: string | null,
  platform: string,
  platformVersion: string | number,
): string {
  const names: Record<string, string> = { ios: 'iOS', android: 'Android' };
  // An empty platform version leaves a trailing space, which trim takes off: "web" and "" end as
  // "(web)".
  return `Hovi ${version || 'unknown'} (${`${names[platform] ?? platform} ${platformVersion}`.trim()})`;
}
