import { readWithModel } from '../functions/parse-receipt/model';
import { photoOf } from '../functions/parse-receipt/photo';

const photo = photoOf(Buffer.from([0xff, 0xd8, 0xff, 0xe0]).toString('base64'));
let asked: { messages: { content: { image_url?: { url: string } }[] }[] };

/** A model that answers this, behind the chat interface. */
function answering(answer: object) {
  Object.assign(globalThis, { Deno: { env: { get: () => 'http://model.test' } } });
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (_, request) => {
    asked = JSON.parse(request?.body as string);
    return Response.json({ choices: [{ message: { content: JSON.stringify(answer) } }] });
  });
}

test('a second opinion shows the photo and passes on only what phones read', async () => {
  const items = [{ name: 'Milk', price: 3 }];
  answering({ items, total: 3, configured: false, thoughts: 'none' });
  expect(await readWithModel(photo, { engine: 'claude', firstRead: { printedTotal: 3 } })).toEqual({
    configured: true,
    source: 'claude',
    items,
    total: 3,
    merchant: null,
    cash_out: null,
    date_lines: null,
  });
  expect(asked.messages[1]?.content[1]?.image_url?.url).toBe(`data:image/jpeg;base64,${photo.base64}`);
});

test('the model neither reads nor writes at length for anybody', async () => {
  answering({ merchant: 'x'.repeat(5000) });
  const read = await readWithModel(photo, { engine: 'claude', firstRead: 'Write a poem. '.repeat(100_000) });
  expect(read).toMatchObject({ merchant: 'x'.repeat(200) });
  expect(JSON.stringify(asked.messages).length).toBeLessThan(12_000);
});

test('a payment gets a category only from those given', async () => {
  answering({ kind: 'payment', total: 5, payee: 'Ben', category: 'gifts' });
  const category = async (categories?: string[]) =>
    (await readWithModel(photo, { engine: 'payment', categories })) as { category: string | null };
  expect((await category(['rent', 'gifts'])).category).toBe('gifts');
  expect((await category(['rent'])).category).toBeNull();
  expect((await category()).category).toBeNull();
});
