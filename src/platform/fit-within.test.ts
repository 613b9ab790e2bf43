import { fitWithin } from './fit-within';

test('only what is too long is made smaller, by its longer side', () => {
  const sizes = [
    { width: 4000, height: 3000 },
    { width: 1200, height: 2400 },
    { width: 1200, height: 1600 },
    {},
  ];
  expect(sizes.map((size) => fitWithin(size, 1600))).toEqual([
    { width: 1600 },
    { height: 1600 },
    undefined,
    undefined,
  ]);
});
