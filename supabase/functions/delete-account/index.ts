import { ask } from '../_shared/backend.ts';
import { serve } from '../_shared/serve.ts';
import { tell } from '../_shared/tell.ts';
import { emptyTrash } from '../_shared/trash.ts';

/** The hosted runtime's own; work handed to it goes on after the answer has left. */
declare const EdgeRuntime: { waitUntil(work: Promise<unknown>): void };

serve(async ({ caller }) => {
  await ask('svc_delete_account', { p_user: caller });
  // The account is gone; whatever fails from here on, the jobs make up for.
  EdgeRuntime.waitUntil(Promise.allSettled([emptyTrash(), tell('waiting', caller)]));
  return { ok: true };
});
