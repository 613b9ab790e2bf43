/*
 * Runs readPhoto against a faked backend and a faked text recogniser on the phone, and checks
 * mostly what photoFill and laterFill make of the result. Replies queued with answers are used up
 * in the order of the calls, and after them the backend fails. The phone fails too unless a test
 * gives it rows, so a fill can come only from what the test supplied. The backend's replies are
 * not reset between tests: each test that reads a photo has to set its own.
 */
import { supabase } from '@/core/backend/client';
import { textRecogniser } from '@/platform/receipt-ocr';
import { laterFill, photoFill } from './photo-fill';
import { readPhoto } from './read-photo';
import { withClearAmounts } from './row-text';

// Jest lifts these mocks above the imports, so readPhoto gets the fakes when it loads.
jest.mock('@/core/backend/client', () => ({ supabase: { functions: { invoke: jest.fn() } } }));
jest.mock('@/core/photos/encode', () => ({ pickedImageBase64: async () => 'photo' }));
jest.mock('@/platform/receipt-ocr', () => ({ textRecogniser: { recognize: jest.fn() } }));

const invoke = jest.mocked(supabase.functions.invoke);
const recognize = jest.mocked(textRecogniser?.recognize as (uri: string) => Promise<{ text: string }[]>);

/** Answers one call after the other. */
const answers = (...replies: unknown[]) => {
  // Drops replies that an earlier test queued but did not use, which would otherwise answer the
  // first call here.
  invoke.mockReset();
  for (const data of replies) invoke.mockResolvedValueOnce({ data, error: null } as never);
  invoke.mockResolvedValue({ data: null, error: new Error('down') } as never);
};
/**
 * Splits only at a slash with blanks around it, so "03/03/26" stays one text.
 */
const lines = (text: string) => text.split(' / ').map((line) => ({ text: line }));
const read = (more = {}) => readPhoto({ uri: 'file:///a.jpg', ...more });
/**
 * What was sent with each call, in order: index 1 is the second request.
 */
const bodies = () => invoke.mock.calls.map(([, options]) => options?.body);

// Runs before each test, so rows given to the phone in one test do not leak into the next.
beforeEach(() => recognize.mockReset().mockRejectedValue(new Error('unreadable')));

/**
 * These come to 40, so a total of 40 agrees with them and one of 42.50 leaves 2.50 unexplained.
 */
const ITEMS = [
  { name: 'MILK 2L', price: 20 },
  { name: 'BREAD', price: 20 },
];

test('a receipt whose lines add up', async () => {
  answers({
    items: ITEMS,
    total: 40,
    merchant: 'corner store',
    cash_out: 20,
    lines: lines('03/03/26 10:15'),
  });
  const result = await read();
  expect(photoFill(result).fill).toMatchObject({
    kind: 'receipt',
    amountCents: 4000,
    vendor: 'Corner Store',
    description: 'Corner Store',
    moment: { date: '2026-03-03', time: '10:15' },
    items: [{ name: 'MILK 2L', cents: 2000 }, { name: 'BREAD' }],
    lines: [{ price: 20 }, { price: 20 }],
    cashOutCents: 2000,
  });
  // Lines that add up need no better read: nothing is pending, and one call was enough.
  expect(laterFill(result)).toBeNull();
  expect(invoke).toHaveBeenCalledTimes(1);
});

test('a photo whose first answer got lost is read all the same', async () => {
  const reply = { items: ITEMS, total: 40 };
  const lost = Object.assign(new Error('Failed to send a request'), { name: 'FunctionsFetchError' });
  // Has to come first, because it resets the queue to which the lost call and the good reply are
  // then added.
  answers();
  invoke.mockResolvedValueOnce({ data: null, error: lost } as never);
  invoke.mockResolvedValueOnce({ data: reply, error: null } as never);
  expect(photoFill(await read()).fill).toMatchObject({ amountCents: 4000 });
});

describe('a receipt whose lines do not add up', () => {
  const first = { items: ITEMS, total: 42.5 };

  test('gives the amount at once and better lines later', async () => {
    // The added jam closes the gap: 20 + 20 + 2.50 = 42.50.
    answers(first, { items: [...ITEMS, { name: 'JAM', price: 2.5 }], total: 42.5, source: 'claude' });
    const result = await read();
    const { fill } = photoFill(result);
    expect(fill).toMatchObject({ amountCents: 4250, cashOutCents: null, itemsPending: true });
    // The printed total can be shown at once, but lines that are about to be replaced are held
    // back.
    expect(fill).not.toHaveProperty('lines');
    const late = await laterFill(result);
    expect(late?.fill.lines).toHaveLength(3);
    expect(late?.snapshot).toMatchObject({ source: 'claude', warning: null, firstRead: { total: 42.5 } });
    // The second request carries the sums of the first read, 40 against a printed 42.50.
    expect(bodies()[1]).toMatchObject({
      engine: 'claude',
      firstRead: { itemCount: 2, itemsTotal: 40, printedTotal: 42.5 },
    });
  });

  test('keeps its first lines when no better ones come', async () => {
    // One line of 42.50 matches the total but has lost the bread, and the two lines of the first
    // read are expected to stay, along with their warning.
    answers(first, { items: [{ name: 'MILK', price: 42.5 }] });
    const late = await laterFill(await read());
    expect(late?.fill.lines).toHaveLength(2);
    expect(late?.snapshot.warning).toBe('Items add up to 40.00 but the receipt total says 42.50.');
  });
});

test('text lines stand in for items that the reader left out', async () => {
  answers({ items: [], lines: lines('ALDI / MILK 3.10 / BREAD 4.00 / TOTAL 7.10') });
  expect(photoFill(await read()).fill).toMatchObject({ amountCents: 710, vendor: 'ALDI', items: [{}, {}] });
  // With no lines, a minus is that of a payment and not of a refund, so -12.3 gives 1230 cents.
  answers({ items: [], total: -12.3 });
  expect(photoFill(await read()).fill).toMatchObject({ amountCents: 1230, vendor: null });
});

test('a phone number and the hours behind it are no price', () => {
  // "90, 24" looks like an amount with a blank behind its comma, and must come back unchanged.
  const text = 'Faults: call 13 20 90, 24 hours a day';
  expect(withClearAmounts(text)).toBe(text);
});

test('wide print comes with blanks in its amounts', async () => {
  const rows = 'BUNNINGS / HOSE $12 .98 / MOWER $1, 199. 00 / TOTAL $1, 211. 98';
  const fill = { amountCents: 121_198, items: [{ cents: 1298 }, { cents: 119_900 }] };
  answers({ items: [], lines: lines(rows) });
  expect(photoFill(await read()).fill).toMatchObject(fill);
  // Now the backend fails and the phone supplies the same rows, which must give the same fill:
  // 12.98 + 1,199.00 = 1,211.98.
  answers();
  recognize.mockResolvedValue(lines(rows));
  expect(photoFill(await read()).fill).toMatchObject(fill);
});

test('the edge of the paper may be read as marks behind the total', async () => {
  answers({
    items: [],
    lines: lines('PIZZA BAR / MARGHERITA $1799 / GARLIC BREAD $8.95 / TOTAL $26.94 B&B |'),
  });
  expect(photoFill(await read()).fill).toMatchObject({ amountCents: 2694 });
});

test('a total in thousands is read with its lines', async () => {
  const rows = lines('WARUNG / MIE GORENG 45.000 / BINTANG 90.000 / TOTAL Rp 135.000');
  const fill = { amountCents: 13_500_000, items: [{ cents: 4_500_000 }, { cents: 9_000_000 }] };
  // The point marks thousands here, so 45.000 + 90.000 is 135,000, or 13,500,000 cents. That must
  // hold whether the reader names the total or leaves it to the rows.
  for (const total of [null, 135_000]) {
    answers({ items: [], lines: rows, total });
    expect(photoFill(await read()).fill).toMatchObject(fill);
  }
});

test('a payment gets a closer look when something is missing', async () => {
  const onStage = jest.fn();
  const sent = { items: [], lines: lines('Payment sent / $12.50 / Osko') };
  // The first reply has an amount but no payee, which prompts the second request. The name and
  // category come from that one, while the 12.50 is kept from the first.
  answers(sent, { kind: 'payment', payee: 'JOE NG', category: 'food' });
  expect(photoFill(await read({ onStage, categories: ['food'] })).fill).toMatchObject({
    kind: 'payment',
    amountCents: 1250,
    description: 'Joe Ng',
    category: 'food',
  });
  expect(onStage).toHaveBeenCalledWith('closer');
  expect(bodies()[1]).toMatchObject({ engine: 'payment', categories: ['food'] });

  // The closer look fails this time, and the payment still comes through without a name.
  answers(sent);
  expect(photoFill(await read()).fill).toMatchObject({ amountCents: 1250, vendor: null });
});

// Either the total is below zero, or a row speaks of nothing but a refund and repeats the total,
// as in 30.00 + 20.02 - 0.02 = 50.00. The voucher's minus is a discount and no returned product,
// so that bill is still a refund.
test.each([
  'RETURN TOWEL -15.00 / TOTAL -15.00 / EFTPOS $15.00',
  'TOWEL 15.00- / TOTAL REFUND $15.00 / EFTPOS $15.00',
  'LAMP 30.00 / TOWEL 20.02 / ROUNDING -0.02 / TOTAL REFUND $50.00',
  'LAMP 50.00 / VOUCHER -5.00 / TOTAL REFUND $45.00',
  'REFUND RECEIPT / LAMP 45.00 / TOTAL 45.00 / VISA REFUND 45.00',
  'LAMP 45.00 / TOTAL 45.00 / REFUNDED TO VISA 45.00',
  'REFUND / LAMP 45.00 / TOTAL 45.00 / REFUND VISA DEBIT 45.00',
  'LAMP 45.00 / TOTAL 45.00 / PAYPAL REFUND 45.00',
])('a refund is no expense: %s', async (rows) => {
  answers({ items: [], lines: lines(`KMART / ${rows}`) });
  expect(photoFill(await read())).toEqual({ failure: 'refund' });
});

// In the second case the refund of 39.00 equals the total, 78.00 - 39.00, and only the returned
// toaster among the lines shows that something was also bought. In the others the refund row has
// another amount, none, or further words.
test.each([
  ['LAMP 45.00 / TOWEL 10.00 / REFUND TOASTER -39.00 / REFUND TOTAL 39.00 / TOTAL 16.00', 1600],
  ['LAMP 78.00 / REFUND TOASTER -39.00 / REFUND TOTAL 39.00 / TOTAL 39.00', 3900],
  ['LAMP 45.00 / Total 45.00 / Refund amount 0.00', 4500],
  ['ROOM 45.00 / Total 45.00 / Refund total if cancelled by 12 Jan 45.00', 4500],
  ['LAMP 45.00 / Total 45.00 / Visa 45.00 / Refund / With this receipt, within 30 days', 4500],
])('a bill that also speaks of refunds is an expense: %s', async (rows, cents) => {
  answers({ items: [], lines: lines(`KMART / ${rows}`) });
  expect(photoFill(await read()).fill?.amountCents).toBe(cents);
});

describe('without the backend', () => {
  test('the phone reads', async () => {
    // The items in a reply that says it is not configured are ignored, and the phone's rows are
    // used.
    answers({ configured: false, items: ITEMS });
    recognize.mockResolvedValue(lines('MILK 3.10 / TOTAL 3.10'));
    expect(await read()).toMatchObject({ kind: 'receipt', read: { snapshot: { source: 'device' } } });
    // A lone sum without any product is taken for a payment.
    recognize.mockResolvedValue(lines('$12.00'));
    answers();
    expect(photoFill(await read()).fill).toMatchObject({ kind: 'payment', amountCents: 1200 });
  });

  test.each([90, -90, 180])('the phone reads a photo whose rows run at %i degrees', async (angle) => {
    const rows = [
      ['MILK', '3.10'],
      ['BREAD', '4.00'],
      ['TOTAL', '7.10'],
    ];
    const seen = rows.flatMap((texts, row) =>
      texts.map((text, column) => {
        // The frame of an upright photo, in fractions of its size: names start at 0.1 and prices
        // at 0.7, with rows 0.1 apart.
        const [left, top, width, height] = [0.1 + 0.6 * column, 0.2 + 0.1 * row, 0.2, 0.04];
        const [right, bottom] = [1 - left - width, 1 - top - height];
        // Turns each frame with the photo. At 90 degrees MILK moves from left 0.1, top 0.2 to left
        // 0.76, top 0.1, and its width and height change places. The rows must then be put
        // together from angle and frame.
        const frame =
          angle === 180
            ? { left: right, top: bottom, width, height }
            : angle === 90
              ? { left: bottom, top: left, width: height, height: width }
              : { left: top, top: right, width: height, height: width };
        return { text, angle, frame };
      }),
    );
    answers();
    recognize.mockResolvedValue(seen);
    expect(photoFill(await read()).fill).toMatchObject({
      amountCents: 710,
      items: [
        { name: 'MILK', cents: 310 },
        { name: 'BREAD', cents: 400 },
      ],
    });
  });

  test.each([
    ['a refusal for too many photos is final', { context: { status: 429 } }, null, 'limited'],
    ['the phone is not ready', new Error('down'), { code: 'E_OCR_MODEL' }, 'not-ready'],
    ['nothing can be read', new Error('down'), new Error('blank'), 'unreadable'],
  ])('%s', async (_, error, phoneError, failure) => {
    invoke.mockReset().mockResolvedValue({ data: null, error } as never);
    // For the refusal the phone could read a good row, so "limited" shows that its text is not
    // used as a way round the limit.
    if (phoneError) recognize.mockRejectedValue(phoneError);
    else recognize.mockResolvedValue(lines('MILK 3.10'));
    expect(photoFill(await read())).toEqual({ failure });
  });

  test('the wait ends', async () => {
    jest.useFakeTimers();
    // A call that never settles, so only readPhoto's own time limit can end the wait.
    invoke.mockReset().mockReturnValue(new Promise(() => {}));
    // Not awaited yet: the clock has to be moved on first, or the test would hang here.
    const result = read();
    await jest.advanceTimersByTimeAsync(35_000);
    expect(await result).toEqual({ kind: 'nothing' });
    jest.useRealTimers();
  });
});
