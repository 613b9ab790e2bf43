import { ask, backend, given } from '../_shared/backend.ts';
import { mailStaff, pageAddress } from '../_shared/mail.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';

const TEN_MINUTES = 600;

serve(async ({ caller, body: { message_id } }) => {
  const message = await given(
    backend
      .from('support_messages')
      .select('body, attachment_paths, thread:support_threads!inner(id, kind, user_id)')
      .match({ id: message_id, author: 'user', 'thread.user_id': caller })
      .maybeSingle(),
  ).catch(() => null);
  if (!message) throw new Refusal(404, 'There is no such message.');
  const thread = message.thread as unknown as { id: string; kind: string };
  // Whoever writes in several short messages causes one mail.
  const first = await ask<boolean>('svc_limit', {
    p_key: `support mail:${thread.id}`,
    p_most: 1,
    p_seconds: TEN_MINUTES,
  });
  if (first) {
    await mailStaff(`Support chat: ${thread.kind}`, [
      message.body || `${message.attachment_paths.length} photos`,
      `Answer in Hovi: ${pageAddress(`/hq/support/${thread.id}`)}`,
    ]);
  }
  return { ok: true };
});
