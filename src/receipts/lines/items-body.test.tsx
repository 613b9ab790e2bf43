import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { formatCents } from '@/money/money';
import { namedFaces, type PersonFace } from '@/ui/people';
import type { ReceiptParseItem } from '../records';
import { byItemPreview } from './by-item';
import { ItemsBody } from './items-body';
import { personOrder } from './line-order';
import { useReceiptLines } from './use-receipt-lines';

const faces = namedFaces([
  { id: 'ann', name: 'Ann', imageUrl: null, you: true },
  { id: 'bob', name: 'Bob', imageUrl: null, you: false },
]);
const nameOf = (id: string) => faces.find((face) => face.id === id)?.name ?? '';
const inOrder = (ids: readonly string[]) => personOrder(ids, nameOf, 'ann');

const item = (name: string, price: number, more: Partial<ReceiptParseItem> = {}): ReceiptParseItem => ({
  kind: 'product',
  name,
  price,
  basePrice: price,
  quantity: null,
  unitPrice: null,
  unit: null,
  voided: false,
  adjustments: [],
  ...more,
});

type Receipt = { items: ReceiptParseItem[]; total: number; table?: string[]; noDiscounts?: boolean };

function Receipt({ items, total, table, noDiscounts }: Receipt) {
  const [open, setOpen] = useState<'shared' | null>(null);
  const lines = useReceiptLines({
    initial: () => items.map((line, uid) => ({ ...line, uid, state: 'shared' })),
    table,
    sortName: nameOf,
    meId: 'ann',
    onOpenRow: () => setOpen(null),
  });
  return (
    <ItemsBody
      lines={lines}
      noDiscounts={noDiscounts}
      preview={byItemPreview(total, lines.items, ['ann', 'bob'])}
      currency="AUD"
      scannedLines
      faces={faces}
      faceOf={(id) => faces.find((face) => face.id === id) as PersonFace}
      firstName={nameOf}
      labelOf={(id) => (id === 'ann' ? 'You' : nameOf(id))}
      inOrder={inOrder}
      isTrip={false}
      itemsPending={false}
      cashOutCents={null}
      photoUri="file:///a.jpg"
      onScan={() => {}}
      canShare
      byItemParticipants={['ann', 'bob']}
      ordered={['ann', 'bob']}
      byItemOpen={open}
      setByItemOpen={setOpen}
      money={(cents) => formatCents(cents)}
      setByItemShared={() => {}}
    />
  );
}

const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);

test('pieces of a line go to people, and what is left is shared', async () => {
  await render(<Receipt total={1000} items={[item('PIES', 6, { quantity: 3, unitPrice: 2 })]} />);
  await press('3× Pies, shared');
  await fireEvent(screen.getByLabelText('Split by unit'), 'valueChange', true);
  await press('One more for Bob');
  screen.getByText('1 of 3 taken · 2 shared');
  await press('One more for Bob');
  await press('3× Pies, Bob');
  screen.getByText('$2.00 each · Bob 2 · 1 shared');

  await press('Everything else, shared by, Everyone');
  screen.getByText('Choose who splits the non-personal items.');
  // 6 for the rest of the bill and for the third pie.
  expect(screen.getAllByText('$3.00')).toHaveLength(2);
});

test('whoever leaves the table leaves their pieces to the others', async () => {
  const pies = [item('PIES', 4, { quantity: 2, unitPrice: 2 })];
  await render(<Receipt total={400} items={pies} table={['ann', 'bob']} />);
  await press('2× Pies, shared');
  await fireEvent(screen.getByLabelText('Split by unit'), 'valueChange', true);
  await press('One more for Bob');
  await press('One more for Bob');
  await screen.rerender(<Receipt total={400} items={pies} table={['ann']} />);
  screen.getByText('0 of 2 taken · 2 shared');
  await press('One more for Ann, you');
  screen.getByText('1 of 2 taken · 1 shared');
});

test('a line is corrected, removed and brought back', async () => {
  await render(<Receipt total={500} items={[item('MILK', 3.1)]} />);
  await press('Milk, shared');
  await press('Edit item');
  await type('Item', 'Oat milk');
  await type('Price', '4,5');
  await press('Done');
  screen.getByRole('button', { name: 'Oat milk, shared, edited' });
  await press('Not on receipt');
  screen.getByText('No items on this receipt');
  screen.getByText('Removed Oat milk');
  await press('Undo');
  screen.getByRole('button', { name: 'Oat milk, shared, edited' });
  screen.getByText('$4.50');
});

test('a discount on everybody with items says so', async () => {
  const discount = item('VOUCHER', -4, { kind: 'bill_discount' });
  await render(<Receipt total={200} items={[item('MILK', 6), discount]} />);
  await press('Milk, shared');
  await press('Bob');
  screen.getByRole('button', { name: 'Voucher, Bob' });
  screen.getByText('Nothing else is shared, so it’s on everyone with items');
  screen.getByText('Discount');
});

test('a bill that can’t hold a discount offers none, and one that was typed can be an item again', async () => {
  await render(<Receipt noDiscounts total={500} items={[]} />);
  await press('Add an item');
  expect(screen.queryByRole('button', { name: 'Discount' })).toBeNull();
  await type('Price', '-');
  await press('Discount');
  expect(screen.queryByRole('button', { name: 'Discount' })).toBeNull();
});

test('a discount is typed with its minus or without, and is an item again on a press', async () => {
  await render(<Receipt total={500} items={[item('MILK', 6)]} />);
  await press('Add an item the scan missed');
  await type('Item', 'Voucher');
  await type('Price', '-');
  await type('Price', '1.5');
  await press('Done');
  screen.getByText('−$1.50');
  await press(/^Voucher, shared/);
  await press('Edit item');
  await press('Discount');
  await press('Done');
  screen.getByText('$1.50');
});

test('a new item needs a name, and goes when nothing was typed for it', async () => {
  await render(<Receipt total={500} items={[item('MILK', 3.1)]} />);
  await press('Add an item the scan missed');
  await type('Price', '2');
  expect(screen.getByRole('button', { name: 'Done' })).toBeDisabled();
  await type('Price', '');
  await press('Done');
  expect(screen.queryByRole('button', { name: ', shared' })).toBeNull();

  await press('Add an item the scan missed');
  await press('Milk, shared');
  await press('Edit item');
  await press('Cancel');
  expect(screen.queryByRole('button', { name: ', shared' })).toBeNull();
});
