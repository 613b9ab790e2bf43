/*
 * Replaces the reporting function with a mock, so its recorded calls show that the effect runs on
 * mount and on a changed message, but not on a rerender with the same one.
 */
import { render } from '@testing-library/react-native';
import { RilvaWall } from './rilva-wall';
import { rilvaWall } from './trail';

jest.mock('./trail', () => ({ rilvaWall: jest.fn() }));

test('a dead end is reported when it shows and when its words change, not with every drawing', async () => {
  const { rerender } = await render(<RilvaWall message="No camera" />);
  for (let drawing = 0; drawing < 3; drawing += 1) await rerender(<RilvaWall message="No camera" />);
  await rerender(<RilvaWall message="No notifications" />);
  expect(jest.mocked(rilvaWall).mock.calls).toEqual([['No camera'], ['No notifications']]);
});
