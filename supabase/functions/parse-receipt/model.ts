/*
 * Has a model read the photo of a receipt or a payment and answers with a fixed set of fields. The
 * engine decides the prompt, the hint sent along with the photo and the fields that are kept. What
 * the request brings along is shortened before the model sees it, and the model's reply is
 * shortened and filtered before it goes to the phone.
 */
import type { Photo } from './photo.ts';

type Asked = { engine?: unknown; categories?: unknown; firstRead?: unknown };

/**
 * The keys asked for here must match FIELDS.receipt: one that is missing there is dropped from the
 * answer, and one that is missing here would come back as null.
 */
const RECEIPT = `You read photos of shop receipts. Answer with one JSON object:
{"merchant": text or null, "total": number or null, "cash_out": number or null, "date_lines": [lines that show the
purchase date or time, as printed], "items": [{"name": text, "price": number, "kind": "product" | "round_off" |
"surcharge" | "fee" | "tip" | "bill_discount", "quantity": number or null, "unit_price": number or null,
"unit": "kg" | "l" | null}]}
"price" is what the line adds to the total; discounts are negative. Leave out subtotals, taxes that are included,
and payments. The items should add up to the total.`;

const PAYMENT = `You read screenshots of bank transfers and card payments. Answer with one JSON object:
{"kind": "payment", or "receipt" for a shop's receipt, "total": amount paid as a number or null, "payee": who was
paid or null, "merchant": text or null, "reference": the payer's own note or null, "date_lines": [lines that show the
date or time, as printed], "category": one of the given categories or null}`;

/** Fields that the phone reads of each answer; whatever else a model says stays here. */
const FIELDS = {
  receipt: ['items', 'total', 'merchant', 'cash_out', 'date_lines'],
  payment: ['kind', 'total', 'payee', 'merchant', 'reference', 'date_lines', 'category'],
};

/** Asks a model that understands pictures, over the chat interface that most of them offer. */
export async function readWithModel(photo: Photo, { engine, categories, firstRead }: Asked): Promise<object> {
  const isPayment = engine === 'payment';
  // Anything but a list counts as an empty one. Texts over 40 characters are dropped, not cut,
  // because the model's category is later compared with these very texts.
  const choices = (Array.isArray(categories) ? categories : [])
    .filter((key) => typeof key === 'string' && key.length <= 40)
    .slice(0, 20);
  // The first reading is cut after it has become text, so it may end in the middle of its JSON.
  // That does no harm, as it is only quoted to the model. Without a first reading the hint says
  // null.
  const hint = isPayment
    ? `Categories: ${choices.join(', ') || 'none'}`
    : `Another reader found this, which does not add up: ${JSON.stringify(firstRead ?? null).slice(0, 8000)}`;
  const response = await fetch(Deno.env.get('MODEL_URL')!, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${Deno.env.get('MODEL_KEY')}` },
    body: JSON.stringify({
      model: Deno.env.get('MODEL_NAME'),
      response_format: { type: 'json_object' },
      messages: [
        { role: 'system', content: isPayment ? PAYMENT : RECEIPT },
        {
          role: 'user',
          content: [
            { type: 'text', text: hint },
            { type: 'image_url', image_url: { url: `data:${photo.type};base64,${photo.base64}` } },
          ],
        },
      ],
    }),
    signal: AbortSignal.timeout(30_000),
  });
  // This and a reply that is not JSON throw plain errors, not a Refusal, so the phone gets the
  // general sentence with a 500.
  if (!response.ok) throw new Error(`The model answered ${response.status}.`);
  // Short texts alone, so that nobody has the model write for them.
  const read = JSON.parse((await response.json()).choices[0].message.content, (_, value) =>
    typeof value === 'string' ? value.slice(0, 200) : value,
  );
  // A field that the model left out becomes null, so the phone finds the same keys each time: a
  // receipt without cash_out still has cash_out: null.
  const fields = FIELDS[isPayment ? 'payment' : 'receipt'].map((field) => [field, read[field] ?? null]);
  const answer = Object.fromEntries(fields);
  // A model may make up a category. Only one that was offered is kept, so with no choices it is
  // null.
  if (isPayment && !choices.includes(answer.category)) answer.category = null;
  return { configured: true, source: 'claude', ...answer };
}
