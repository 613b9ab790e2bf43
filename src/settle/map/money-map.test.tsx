/*
 * Checks the money map from its pure parts up to the component: geometry, order, colours and
 * words, then one render. The helpers fix the colour, the ground and the format of amounts, so
 * that expected results can be written out in full. The tests share no changing state.
 */
import { render, screen } from '@testing-library/react-native';
import { MAP_COLORS, mapColors, receiverColors } from './map-colors';
import { mapLayout } from './map-layout';
import { canDrawMap, type MapTransfer, mapOrder } from './map-order';
import { fitName, mapSentence, nameOnMap, receiverGroups } from './map-words';
import { MoneyMap } from './money-map';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));

const pays = (from: string, to: string, cents: number): MapTransfer => ({ from, to, cents });
const money = (cents: number) => `$${(cents / 100).toFixed(2)}`;
const layout = (transfers: MapTransfer[], color = '#2D6AC1') =>
  mapLayout(transfers, { money, color: () => color, ground: '#FFFFFF' });

// The line starts 24 right of the payer's middle, at 104, and ends 32 short of the receiver's, at
// 248, where the head begins. The curve's middle is at 178.7, so a pill 50 wide starts at 153.7.
test('one payment is a straight arrow with its amount in the middle', () => {
  expect(layout([pays('a', 'b', 1250)])).toEqual({
    width: 360,
    height: 75,
    nodes: [
      { id: 'a', side: 'payer', x: 80, y: 40, labelX: 52, labelY: 44, anchor: 'end' },
      { id: 'b', side: 'receiver', x: 280, y: 40, labelX: 308, labelY: 44, anchor: 'start' },
    ],
    arrows: [
      {
        ...pays('a', 'b', 1250),
        color: '#2D6AC1',
        d: 'M104 40 C168.8 40 190.4 40 248 40',
        head: [
          [257, 40],
          [248, 36.2],
          [248, 43.8],
        ],
      },
    ],
    pills: [{ x: 153.7, y: 30, w: 50, h: 20, text: '$12.50', fill: '#E2EAF6', ink: '#2C68BD' }],
  });
  // With nobody to draw, the layout still counts one row, so the height stays 40 + 0 + 35 = 75.
  expect(layout([])).toEqual({ width: 360, height: 75, nodes: [], arrows: [], pills: [] });
});

test('columns share their height, and the upper payer comes in from the upper left', () => {
  const { height, nodes, arrows } = layout([pays('a', 'c', 500), pays('b', 'c', 500)]);
  expect([height, ...nodes.map(({ y }) => y)]).toEqual([150, 40, 115, 77.5]);
  const [upper, lower] = arrows.map(({ head }) => head[0]);
  expect(upper![0]).toBeLessThan(280);
  expect(upper![1]).toBeLessThan(77.5);
  expect(lower![1]).toBeGreaterThan(77.5);
});

// A pill that finds no free place falls back on the middle of its arrow, so this also shows that
// eight pills find room among six faces.
test('amounts stand clear of each other and of the faces, also in a full map', () => {
  const transfers = ['a', 'b', 'c', 'd'].flatMap((from, i) => [
    pays(from, 'x', 4000 + i),
    pays(from, 'y', 2000 + i),
  ]);
  const { pills, nodes } = layout(transfers);
  pills.forEach((pill, index) => {
    for (const other of pills.slice(0, index)) {
      const apart =
        Math.abs(pill.x - other.x) >= Math.min(pill.w, other.w) || Math.abs(pill.y - other.y) >= pill.h;
      expect(apart).toBe(true);
    }
    for (const { x, y } of nodes) {
      const dx = Math.max(pill.x - x, 0, x - pill.x - pill.w);
      const dy = Math.max(pill.y - y, 0, y - pill.y - pill.h);
      expect(Math.hypot(dx, dy)).toBeGreaterThanOrEqual(23);
    }
  });
});

test('the order keeps arrows from crossing; ties go by amount, then by id', () => {
  const transfers = [
    pays('low', 'small', 900),
    pays('high', 'big', 5000),
    pays('twin-b', 'small', 50),
    pays('twin-a', 'small', 50),
  ];
  // `low` and the twins all pay `small`, so each has a mean rank of 1; then 900 goes before 50,
  // and ids part the twins.
  expect(mapOrder(transfers)).toEqual({
    payers: ['high', 'low', 'twin-a', 'twin-b'],
    receivers: ['big', 'small'],
  });
  const many = Array.from({ length: 8 }, (_, i) => pays(`p${i}`, 'x', 1));
  expect([[], many.slice(1), many].map(canDrawMap)).toEqual([false, true, false]);
});

test('two receivers never share a colour, and a photo lends its own', () => {
  // All three start from the same colour: the first keeps it, the others take the first choices
  // still free.
  expect([...receiverColors(['a', 'b', 'c'], () => MAP_COLORS[2]).values()]).toEqual([
    MAP_COLORS[2],
    MAP_COLORS[0],
    MAP_COLORS[1],
  ]);
  const transfers = [pays('a', 'b', 100)];
  expect(mapColors(transfers, () => '#FFE0B0', '#FFFFFF').get('b')).toBe('#D48100');
  const personal = [undefined, () => '#ffe0b0'].map((photo) => mapColors(transfers, photo).get('b'));
  expect(personal[0]).toBe(personal[1]);
});

test('the map is spoken as one sentence for each payer', async () => {
  const names: Record<string, string> = { a: 'Ana Li', b: 'Ben', c: 'Cy' };
  const transfers = [pays('a', 'c', 300), pays('a', 'b', 1250), pays('d', 'c', 200)];
  // Ben is named before Cy, though listed later, because he receives 1250 against 500.
  expect(mapSentence(transfers, (id) => names[id] ?? 'Di', money)).toBe(
    'Ana Li pays Ben $12.50 and Cy $3.00. Di pays Cy $2.00.',
  );
  expect(receiverGroups(transfers)[1]).toEqual({
    to: 'c',
    cents: 500,
    from: [
      { id: 'a', cents: 300 },
      { id: 'd', cents: 200 },
    ],
  });
  // Wrapped, because `map` would hand its index to `fitName` as `most`. The emoji and its skin
  // tone are two code points, so the last name counts 6.
  expect(['Clement', 'Clementine', 'Ben 👩🏽'].map((name) => fitName(name))).toEqual([
    'Clement',
    'Clement…',
    'Ben 👩🏽',
  ]);
  expect(['Jack N.', 'Oliver N.', 'Clementine Neville', '@jack_nolan'].map(nameOnMap)).toEqual([
    ['Jack N.'],
    ['Oliver', 'N.'],
    ['Clement…', 'Neville'],
    ['@jack_n', 'olan'],
  ]);

  // No photos, and a placeholder for `d` alone, so three faces are drawn as discs and one as an
  // Avatar.
  const name = (id: string) => names[id] ?? 'Di';
  const people = { label: name, fullName: name, photo: () => null, placeholder: (id: string) => id === 'd' };
  // The given width lets the map draw at once, without waiting for a layout event.
  await render(<MoneyMap transfers={transfers} people={people} currency="AUD" width={360} />);
  screen.getByRole('image', { name: /^Ana Li pays Ben \$12\.50 and Cy \$3\.00\. Di/ });
});
