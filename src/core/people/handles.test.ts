import { localHandleVerdict, suggestHandles } from './handles';

test.each([
  ['  @Green_Door ', 'ok'],
  ['me', 'short'],
  ['you', 'reserved'],
  ['@@door', 'invalid'],
  ['jo ann', 'invalid'],
  ['a'.repeat(21), 'long'],
])('%j is %s', (text, verdict) => {
  expect(localHandleVerdict(text)).toBe(verdict);
});

test('usernames are suggested from a name, the same for the same seed', () => {
  const zoe = ['zoe', 'zoe_98', 'zoe_lantern', 'jolly_zoe', 'zoe836', 'zesty_lantern'];
  expect(suggestHandles('Zoë', 12345)).toEqual(zoe);
  expect(suggestHandles('Zoë', 12345, 1)).toEqual(['zoe']);
  expect(suggestHandles('Admin Istrator', 7, 2)[0]).toMatch(/^admin_\d\d$/);
  expect(suggestHandles('माया', 7, 2)).toEqual([
    expect.stringMatching(/^[a-z]+_[a-z]+$/),
    expect.any(String),
  ]);
  expect(suggestHandles('x'.repeat(30), 7).every((handle) => handle.length <= 20)).toBe(true);
  expect(suggestHandles('Zoë', 7, 0)).toEqual([]);
});
