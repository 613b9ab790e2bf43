/*
 * Pins which colours a name or a person's id leads to, so that a change to the hashing or to the
 * order of the pairs shows up here.
 */
import { colors } from '../base/tokens';
import { avatarColor, personColor } from './person-colors';

const white = { fg: '#FFFFFF' };

test.each([
  ['abc', { bg: colors.positiveWash, fg: colors.positive }],
  ['', { bg: colors.accent, fg: colors.onAccent }],
  // Hashes to the lowest 32-bit number, which has no positive twin.
  ['polygenelubricants', { bg: colors.accent, fg: colors.onAccent }],
])('the colours of the name "%s"', (name, pair) => {
  expect(avatarColor(name)).toEqual(pair);
});

test.each([
  ['abc', { bg: '#EAE1CF' }],
  ['user:abc', { bg: '#EAE1CF' }],
  ['x:y:abc', { bg: '#EAE1CF' }],
  ['', { bg: '#4B2F6B', ...white }],
])('the colours of the person "%s"', (id, pair) => {
  // Compares just the fields that a row lists: where it gives the fill alone, the letters' colour
  // goes unchecked.
  expect(personColor(id)).toMatchObject(pair);
});
