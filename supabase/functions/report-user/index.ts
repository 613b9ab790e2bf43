import { ask } from '../_shared/backend.ts';
import { mailStaff } from '../_shared/mail.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';

type Person = { id: string; name: string | null; username: string | null };
type Report = {
  id: string;
  reason: string;
  details: string | null;
  reporter: Person;
  reported: Person;
} | null;

serve(async ({ caller, body: { id } }) => {
  const report = await ask<Report>('svc_user_report', { p_caller: caller, p_id: id });
  if (!report) throw new Refusal(404, 'There is no report to send.');
  await mailStaff(`Report about a person: ${report.reason}`, [
    `Reported: ${describe(report.reported)}`,
    `By: ${describe(report.reporter)}`,
    report.details ?? 'No details given.',
    `Report ${report.id}`,
  ]);
  await ask('svc_mailed', { p_kind: 'report', p_id: report.id });
  return { ok: true };
});

const describe = ({ id, name, username }: Person) =>
  `${name ?? 'No name'} ${username ? `@${username} ` : ''}(${id})`;
