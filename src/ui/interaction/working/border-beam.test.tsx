/*
 * Switches a beam off and on again within its fade and checks that it stays, then leaves it off
 * and checks that nothing is drawn any more.
 */
import { act, render, screen } from '@testing-library/react-native';
import { BorderBeam } from '.';

test('a beam that is wanted again before it has faded out stays', async () => {
  // Frames can't be followed until the animation kit has started, which takes one.
  await new Promise((done) => setTimeout(done, 50));
  // Faked only after the wait above, since a faked setTimeout would never fire by itself there.
  jest.useFakeTimers();
  const pass = (time: number) => act(async () => jest.advanceTimersByTime(time));
  await render(<BorderBeam active radius={16} />);
  const drawn = () => screen.toJSON() !== null;
  await pass(600);
  await screen.rerender(<BorderBeam active={false} radius={16} />);
  await pass(200);
  await screen.rerender(<BorderBeam active radius={16} />);
  await pass(1000);
  expect(drawn()).toBe(true);
  await screen.rerender(<BorderBeam active={false} radius={16} />);
  await pass(1000);
  expect(drawn()).toBe(false);
  jest.useRealTimers();
});
