import { backend, given, limit } from '../_shared/backend.ts';
import { mailStaff } from '../_shared/mail.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';

const WEEK = 7 * 24 * 3600;

serve(async ({ caller, body: { reportId } }) => {
  const reports = () => backend.from('scan_reports');
  await limit(`scan report:${caller}`, 20, 86_400);
  // Marked before it goes out, so that two calls at once send one mail.
  const [report] = await given(
    reports()
      .update({ sent_at: new Date().toISOString() })
      .match({ id: reportId, user_id: caller })
      .is('sent_at', null)
      .select(),
  );
  if (!report) throw new Refusal(404, 'There is no report to send.');
  try {
    const photo =
      report.photo_path && backend.storage.from('scan-reports').createSignedUrl(report.photo_path, WEEK);
    await mailStaff(`Receipt read by ${report.source}: ${report.reason}`, [
      `Photo, for a week: ${(await photo)?.data?.signedUrl ?? 'none'}`,
      `App ${report.app_version ?? 'unknown'} on ${report.platform ?? 'unknown'}, report ${report.id}`,
      `Read: ${JSON.stringify(report.scanned, null, 2)}`,
      `Saved: ${JSON.stringify(report.corrected, null, 2)}`,
      `Lines: ${JSON.stringify(report.lines)}`,
    ]);
  } catch (error) {
    await reports().update({ sent_at: null }).eq('id', report.id);
    throw error;
  }
  return { ok: true };
});
