import { resolveMerchant } from './merchant';

test.each([
  ['TAX INVOICE / ABN 45 004 189 708', 'Coles'],
  ['A.B.N. 88 000 014 675', 'Woolworths'],
  ['ABN: 12 345 678 901 / COLES EXPRESS', 'Coles Express'],
  ['SHELL COLES EXPRESS', 'Shell'],
  ['7-ELEVEN 1234', '7-Eleven'],
  ["Welcome to Dan Murphy's", "Dan Murphy's"],
  ['WOOLW0RTHS', 'Woolworths'],
  ['BUNNLNGS WAREHOUSE', 'Bunnings'],
  ['- / - / - / - / - / - / - / - / ALDI', 'ALDI'],
  ['- / - / - / - / - / - / - / - / BUNNLNGS', null],
  ['C0LES', null],
  ['BPX', null],
  ['- / - / - / - / - / - / - / - / 253 litres a day. Target 150 litres', null],
  ['Yarra Water / Payment options: BPAY, Australia Post', null],
  ['Yarra Water / - / - / - / - / - / - / BPAY / Australia Post', null],
  ['BANANAS 3.42 / KMART 1.00', null],
  ['Thai Palace / Find us on Uber Eats', null],
])('%j is from %j', (rows, name) => {
  expect(resolveMerchant(rows.split(' / '), 'Hint')).toEqual({ name: name ?? 'Hint', known: name !== null });
});

test.each([
  ['Search Amazon.com.au / Order Details', 'Amazon'],
  ['Uber Receipts <noreply@uber.example> / Uber Eats', 'Uber Eats'],
  ['Uber Receipts <noreply@uber.example> / Thanks for riding', 'Uber'],
])('%j is headed by %j', (text, name) => {
  const rows = text.split(' / ');
  expect(resolveMerchant(rows, rows[0] ?? null)).toEqual({ name, known: true });
});
