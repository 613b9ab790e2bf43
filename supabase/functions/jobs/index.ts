// The work that comes round by itself, called by the database's clock.
import { ask, secretKey } from '../_shared/backend.ts';
import { Refusal } from '../_shared/refusal.ts';
import { bodyOf, serveJson } from '../_shared/serve.ts';
import { tellAll } from '../_shared/tell.ts';
import { emptyTrash } from '../_shared/trash.ts';

const JOBS: Record<string, () => Promise<unknown>> = {
  deliver: tellAll,
  trash: emptyTrash,
  purge: () => ask('svc_purge'),
  remind: () => ask('svc_remind'),
};

serveJson(async (request) => {
  if (request.headers.get('apikey') !== secretKey) throw new Refusal(401, 'Only the backend runs its jobs.');
  const { job } = await bodyOf(request);
  const run = typeof job === 'string' && Object.hasOwn(JOBS, job) ? JOBS[job] : undefined;
  if (!run) throw new Refusal(400, 'There is no such job.');
  await run();
  return { ok: true };
});
