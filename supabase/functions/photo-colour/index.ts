import { decode } from 'jpeg-js';
import { photoColour } from '../../../src/ui/photos/photo-colors.ts';
import { ask, backend, given } from '../_shared/backend.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';

serve(async ({ caller, body: { kind, group = null, user = null } }) => {
  if (kind !== 'avatar' && kind !== 'seat') throw new Refusal(400, 'There is no such photo.');
  const photo = await ask<string | null>('svc_photo', {
    p_caller: caller,
    p_kind: kind,
    p_group: group,
    p_user: user,
  });
  if (!photo) throw new Refusal(404, 'There is no such photo.');
  const bucket = kind === 'avatar' ? 'avatars' : 'member-photos';
  const path = kind === 'avatar' ? `${caller}/avatar` : photo;
  const file = await given(backend.storage.from(bucket).download(path));
  // The photo may have been replaced meanwhile: the colour is kept only for the one it was read from.
  await ask('svc_set_colour', {
    p_kind: kind,
    p_group: group,
    p_user: kind === 'avatar' ? caller : user,
    p_path: photo,
    p_color: colourOf(new Uint8Array(await file.arrayBuffer())),
  });
  return { ok: true };
});

function colourOf(jpeg: Uint8Array): string | null {
  // A photo taken over from a sign-in account may be of another kind; it goes without a colour.
  if (jpeg[0] !== 0xff || jpeg[1] !== 0xd8) return null;
  const { data, width, height } = decode(jpeg, {
    useTArray: true,
    maxResolutionInMP: 16,
    maxMemoryUsageInMB: 128,
  });
  return photoColour(data, width, height);
}
