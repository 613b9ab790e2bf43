import { parseOcrLines, parseReceipt } from './parse-ocr-lines';

test.each([
  [
    '9:Tax invoice / 3:THE / 3:CORNER STORE / 1:Phone 9550 1234 / 1:MILK 4.60 / 1:HAM 4.00 / 1:TOTAL 8.60',
    'THE CORNER STORE',
  ],
  ['1:Tuesday / 3:Bao House / 2:noodles / 1:BUN 7.00 / 1:TEA 5.00 / 3:TOTAL 12.00', 'Bao House'],
  ['3:Your order / 1:Threadhouse / 1:SHIRT 89.95 / 1:SOCKS 9.95 / 1:TOTAL 99.90', 'Threadhouse'],
  ['2:$212.40 / 2:Beacon Gas / 1:Usage 200.00 / 1:Supply 12.40 / 1:TOTAL 212.40', 'Beacon Gas'],
  [
    '1:Inbox · to me / 2:Your Stage Left order confirmation / 1:Two seats 60.00 / 1:TOTAL 60.00',
    'Stage Left',
  ],
  ["3:Beacon Gas / 2:Hi Dan, here's your bill / 1:Usage 40.00 / 1:Supply 5.00 / 1:TOTAL 45.00", 'Beacon Gas'],
  ['1:Bao House / 2:#38 Sam / 1:BUN 7.00 / 1:TEA 5.00 / 1:TOTAL 12.00', 'Bao House'],
  ['1:Pho Viet / 1:PHO 18.00 / 1:TEA 6.00 / 1:TOTAL 24.00 / 4:Thank you', 'Pho Viet'],
])('the name in the largest print above the prices of %j is %j', (rows, name) => {
  let bottom = 0;
  const lines = rows.split(' / ').map((row) => {
    const [size = '', ...text] = row.split(':');
    const height = Number(size) / 50;
    const top = bottom + height / 2;
    bottom = top + height;
    return { text: text.join(':'), frame: { left: 0.1, top, width: 0.8, height } };
  });
  expect(parseOcrLines(lines).merchant).toBe(name);
});

test('on a crooked photo, the long row of an address is no letterhead', () => {
  const at = (text: string, left: number, row: number) => {
    const width = text.length * 0.02;
    return { text, frame: { left, top: (row + left) * 0.05, width, height: 0.03 + width * 0.05 } };
  };
  const head = [at('GOLDEN WOK', 0.3, 1), at('New Canterbury Rd Hurlstone Park', 0.1, 2)];
  const meals = ['DUCK', 'TOFU', 'RICE'].flatMap((name, index) => [
    at(name, 0.1, index + 3),
    at('9.00', 0.8, index + 3),
  ]);
  const lines = [...head, ...meals, at('TOTAL', 0.1, 6), at('27.00', 0.8, 6)];
  expect(parseOcrLines(lines).merchant).toBe('GOLDEN WOK');
});

test.each([
  'Account Number 4002 118 93',
  'New Charges',
  'Electricity bill',
  'GPO Box 1199',
  '118 Sydney Rd Brunswick',
  'Ph 02 9550 1234',
  'Bill to: Tom Reid',
  'Bill to',
  'No. 0482',
  'TAX INVOICE',
  'Date Item Qty Total',
  '15:25',
  '7:40PM',
  'PICKUP 7:40PM',
  'Total includes substitutions',
  'X Order #6120 Help',
  'Inbox · to me',
  '22:16 5G 12%',
  'Close Receipt Help',
  'Mail Search mail',
  'x J',
  'Mr S Lee & Ms J Lind',
  'Coburg North VIC 3058',
])('%j is no shop', (row) => {
  expect(parseReceipt([row, 'Kestrel', 'GAS 40.00', 'TOTAL 40.00']).merchant).toBe('Kestrel');
});

test.each([
  'Redgum Gas Gas account',
  'Redgum Gas TAX INVOICE',
  'Redgum Gas Your bill - Tax invoice',
  'Gas bill - Tax invoice / Redgum Gas',
  'Redgum Gas 28 Nov',
  'Redgum Gas Faults (24hr) 13 27 62',
  'REDGUM GAS / THIS IS A TAX INVOICE',
  'Redgum Gas TAX INV 00418827',
  'Redgum Gas Sales Pty Limited',
  'Redgum Gas Redgum Gas Ltd ABN 22 078 868 425',
  'Natural gas bill / Redgum Gas Tax invoice ABN 22 078 868 425',
])('the shop has a name of its own in %j', (head) => {
  const { merchant } = parseReceipt([...head.split(' / '), 'Usage 40.00', 'You owe $40.00']);
  expect(merchant).toMatch(/^Redgum Gas$/i);
});
