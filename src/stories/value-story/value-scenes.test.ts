import { VALUE_SCENES } from './value-scenes';

const amount = (cents: number) => `$${(cents / 100).toFixed(2)}`;

test.each(['personal', 'period', 'settle'])(
  'what is read out of "%s" has the amounts that are drawn',
  (key) => {
    const scene = VALUE_SCENES.find((one) => one.key === key);
    expect(scene?.rows.length).toBeGreaterThan(2);
    for (const { cents } of scene?.rows ?? []) expect(scene?.picture).toContain(amount(cents));
  },
);

test('the receipt and the bill by days are read out as drawn', () => {
  const [snap, , days] = VALUE_SCENES;
  expect(snap?.picture).toContain(amount(snap?.total ?? 0));
  expect(days?.picture).toContain(amount(days?.rows.find(({ key }) => key === 'lunda')?.cents ?? 0));
});
