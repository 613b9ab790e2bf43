/*
 * Runs calls that throw, reject, answer an error or succeed, and checks that a failure reaches the
 * handler exactly once and unchanged.
 */
import { fireAndForget } from './fire-and-forget';

const refused = { code: 'WE005' };

test.each([
  [
    'throws at once',
    () => {
      throw refused;
    },
    true,
  ],
  ['fails later', () => Promise.reject(refused), true],
  ['answers an error', async () => ({ data: null, error: refused }), true],
  ['answers an error at once', () => ({ error: refused }), true],
  ['succeeds', async () => ({ data: 1, error: null }), false],
  ['answers nothing', () => undefined, false],
])('a call that %s', async (_, call, fails) => {
  const onError = jest.fn();
  fireAndForget(call, onError);
  // Answers are looked at in promise callbacks; these have run by the time a zero timeout fires.
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(onError.mock.calls).toEqual(fails ? [[refused]] : []);
});
