// The work that comes round by itself, called by the database's clock.
import { announceUntil } from '../_shared/announce.ts';
import { ask, secretKey } from '../_shared/backend.ts';
import { Refusal } from '../_shared/refusal.ts';
import { bodyOf, serveJson } from '../_shared/serve.ts';
import { mailWhatIsLeft } from '../_shared/staff-mails.ts';
import { tellUntil } from '../_shared/tell.ts';
import { emptyTrash } from '../_shared/trash.ts';

/** The clock calls anew each minute. */
const RUN_MS = 50_000;

const JOBS: Record<string, () => Promise<unknown>> = {
  deliver: () => tellUntil(Date.now() + RUN_MS),
  announce: () => announceUntil(Date.now() + RUN_MS, null),
  mail: mailWhatIsLeft,
  trash: emptyTrash,
  purge: () => ask('svc_purge'),
  remind: () => ask('svc_remind'),
  // Called by a release, after which the database calls all others.
  start: () => ask('svc_start_clock', { p_project: Deno.env.get('SUPABASE_URL'), p_secret: secretKey }),
};

serveJson(async (request) => {
  if (request.headers.get('apikey') !== secretKey) throw new Refusal(401, 'Only the backend runs its jobs.');
  const { job } = await bodyOf(request);
  const run = typeof job === 'string' && Object.hasOwn(JOBS, job) ? JOBS[job] : undefined;
  if (!run) throw new Refusal(400, 'There is no such job.');
  await run();
  return { ok: true };
});
