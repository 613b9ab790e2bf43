import { act, render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { BorderBeam, ThinkingOrb } from '.';

beforeAll(async () => {
  // Frames can't be followed until the animation kit has started, which takes one.
  await new Promise((done) => setTimeout(done, 50));
  jest.useFakeTimers();
});
afterAll(() => jest.useRealTimers());

const pass = (time: number) => act(async () => jest.advanceTimersByTime(time));

test('a beam that is wanted again before it has faded out stays', async () => {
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
});

test('an orb says what is under way, turns, and holds its pose while paused', async () => {
  await render(<ThinkingOrb state="breathing" />);
  const orb = screen.getByRole('image', { name: 'Thinking…' });
  const pose = () => JSON.stringify(orb.children.map((dot) => typeof dot !== 'string' && placeOf(dot)));
  expect(orb.children).toHaveLength(138);
  await pass(100);
  const before = pose();
  await pass(100);
  expect(pose() === before).toBe(false);
  await screen.rerender(<ThinkingOrb state="breathing" paused />);
  await pass(100);
  const held = pose();
  await pass(100);
  expect(pose() === held).toBe(true);
});

function placeOf(dot: { props: Record<string, unknown> }) {
  const style = dot.props.jestAnimatedStyle ?? dot.props.style;
  return StyleSheet.flatten(style as never);
}
