import {
  needsUsernamePrompt,
  normaliseUsername,
  usernameChangeAvailableAt,
  usernameShapeOk,
} from './usernames';

test.each([
  [' @Ada_L ', 'ada_l', true],
  ['@@ada', '@ada', false],
  ['ab', 'ab', false],
  ['a'.repeat(20), 'a'.repeat(20), true],
  ['a'.repeat(21), 'a'.repeat(21), false],
  ['ada-l', 'ada-l', false],
  ['zoë', 'zoë', false],
])('%j is compared as %j; a username: %s', (text, normal, ok) => {
  expect(normaliseUsername(text)).toBe(normal);
  expect(usernameShapeOk(text)).toBe(ok);
});

test('a username rests for 30 days after a change, and only once it was chosen', () => {
  const daysAgo = (days: number) => new Date(Date.now() - days * 86_400_000).toISOString();
  const freeAt = (username_chosen: boolean, days: number, age = 100) =>
    usernameChangeAvailableAt({
      username_chosen,
      username_changed_at: daysAgo(days),
      created_at: daysAgo(age),
    });

  expect(freeAt(true, 31)).toBeNull();
  expect(freeAt(false, 1)).toBeNull();
  expect(freeAt(true, 0, 0.9)).toBeNull();
  expect(freeAt(true, 10)!.getTime() - Date.now()).toBeGreaterThan(19 * 86_400_000);
});

test.each([
  [null, false],
  [{}, true],
  [{ username_chosen: true }, false],
  [{ deleted_at: '2026-01-01T00:00:00Z' }, false],
  [{ is_placeholder: true }, false],
])('%j still owes a username: %s', (profile, owes) => {
  expect(needsUsernamePrompt(profile)).toBe(owes);
});
