import { ask } from '@/core/backend/ask';
import { callFunction } from '@/core/backend/call-function';
import { twice } from '@/core/backend/twice';
import { reportHandled } from '@/core/crash-reports';
import { fireAndForget } from '@/core/fire-and-forget';

export const REPORT_REASONS = [
  { key: 'spam', label: 'Spam or unwanted requests' },
  { key: 'harassment', label: 'Harassment or abuse' },
  { key: 'impersonation', label: 'Pretending to be someone else' },
  { key: 'scam', label: 'Money scam' },
  { key: 'other', label: 'Something else' },
] as const;

export type ReportReason = (typeof REPORT_REASONS)[number]['key'];

/** Reports an account to the maker. */
export async function reportUser({
  reportedId,
  reason,
  details,
}: {
  reportedId: string;
  reason: ReportReason;
  details?: string;
}): Promise<void> {
  const report = { p_user: reportedId, p_reason: reason, p_details: details?.trim() || null };
  const id = await twice(() => ask('report_user', report));
  // The report is stored; this only mails it.
  fireAndForget(
    () => callFunction('report-user', { id }),
    (error) => reportHandled(error, { area: 'report-user' }),
  );
}
