// Reads a photo of a receipt or of a payment. Photos are not kept.
import { limit } from '../_shared/backend.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';
import { readWithModel } from './model.ts';
import { type Photo, photoOf } from './photo.ts';

const HOUR = 3600;
const NOT_CONFIGURED = { configured: false };

serve(async ({ caller, body }) => {
  const photo = photoOf(body.imageBase64);
  if (body.engine === 'payment' || body.engine === 'claude') {
    if (!Deno.env.get('MODEL_URL')) return NOT_CONFIGURED;
    // Follow-ups have their own count, so that the limit never stands between a photo and its better reading.
    await limit(`photo again:${caller}`, 120, HOUR);
    return readWithModel(photo, body);
  }
  if (!Deno.env.get('READER_URL')) return NOT_CONFIGURED;
  await limit(`photo:${caller}`, 60, HOUR);
  await limit(`photo:${caller}`, 200, 24 * HOUR);
  return readLines(photo);
});

/** The text lines with their places, and whatever else the reader makes out. The phone finds items and totals. */
async function readLines({ bytes, type }: Photo): Promise<object> {
  const response = await fetch(Deno.env.get('READER_URL')!, {
    method: 'POST',
    headers: { 'content-type': type, authorization: `Bearer ${Deno.env.get('READER_KEY')}` },
    body: bytes,
    signal: AbortSignal.timeout(30_000),
  });
  if (response.status >= 400 && response.status < 500 && response.status !== 401) {
    throw new Refusal(422, 'We couldn’t read that photo.');
  }
  if (!response.ok) throw new Error(`The reader answered ${response.status}.`);
  const { lines, items = [], total = null, merchant = null, cash_out = null } = await response.json();
  return { configured: true, source: 'textract', items, total, merchant, cash_out, lines };
}
