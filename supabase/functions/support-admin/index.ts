// The staff's side of the support chats. The database checks that the caller is staff.
import { ask, backend, given } from '../_shared/backend.ts';
import { type Delivery, deliver } from '../_shared/deliver.ts';
import { serve } from '../_shared/serve.ts';

/** The database names photos to sign and notifications to deliver, both of which are work outside of it. */
type Answer = { photos?: string[]; pushes?: Delivery[] };

const HOUR = 3600;

serve(async ({ caller, body: { action, ...args } }) => {
  const { photos, pushes, ...answer } = await ask<Answer>('svc_support', {
    p_caller: caller,
    p_action: action,
    p_args: args,
  });
  // The reply is stored: somebody whose phone isn't reached finds it in the inbox.
  if (pushes) await deliver(pushes).catch(console.error);
  return photos ? { ...answer, photos: await addressesOf(photos) } : answer;
});

/** Addresses that show the photos for an hour. */
async function addressesOf(paths: string[]): Promise<Record<string, string>> {
  if (!paths.length) return {};
  const signed = await given(backend.storage.from('feedback').createSignedUrls(paths, HOUR));
  return Object.fromEntries(
    signed.flatMap(({ path, signedUrl }) => (path && signedUrl ? [[path, signedUrl]] : [])),
  );
}
