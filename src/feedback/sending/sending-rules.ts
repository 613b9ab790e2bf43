import { RilvaError } from '@/core/feedback-service/client';

/** The sentence for a failed call of the service. */
export const problemText = (failure: unknown): string =>
  failure instanceof RilvaError ? failure.message : 'Something went wrong. Try again in a moment.';

/** "2 min ago"; after a month the day, in the phone's words. */
export function ageLabel(createdAt: number | undefined, now = Date.now()): string {
  if (!createdAt) return '';
  const seconds = Math.max(1, Math.round((now - createdAt) / 1000));
  if (seconds < 60) return 'just now';
  const minutes = Math.round(seconds / 60);
  if (minutes < 60) return `${minutes} min ago`;
  const hours = Math.round(minutes / 60);
  if (hours < 24) return hours === 1 ? '1 hour ago' : `${hours} hours ago`;
  const days = Math.round(hours / 24);
  if (days < 30) return days === 1 ? '1 day ago' : `${days} days ago`;
  return new Date(createdAt).toLocaleDateString(undefined, {
    day: 'numeric',
    month: 'short',
    year: 'numeric',
  });
}
