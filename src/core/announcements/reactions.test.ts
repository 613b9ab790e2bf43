import { isInAppPath, reactionSummary, toggleReaction } from './reactions';

const tally = (emoji: string, n: number, mine = false) => ({ emoji, n, mine });

test('the most frequent reactions come first, equals in the order in which they are offered', () => {
  const counts = [tally('👍', 2), tally('🔥', 2), tally('🎉', 3), tally('❤️', 1)];
  expect(reactionSummary(counts)).toEqual({ top: ['🎉', '👍', '🔥'], total: 8 });
  expect(reactionSummary([tally('👍', 0)])).toEqual({ top: [], total: 0 });
});

test('a tap gives a reaction or takes it back', () => {
  expect(toggleReaction([tally('👍', 1, true)], '👍')).toEqual([]);
  expect(toggleReaction([tally('👍', 1)], '👍')).toEqual([tally('👍', 2, true)]);
  expect(toggleReaction([tally('👍', 1)], '🔥')).toEqual([tally('👍', 1), tally('🔥', 1, true)]);
});

test.each([
  ['/features', true],
  ['/expense/[id]?edit=1', true],
  ['features', false],
  ['https://example.com', false],
  ['//example.com', false],
  ['/a//b', false],
  ['/a b', false],
  [null, false],
])('%s leads into the app: %s', (path, expected) => expect(isInAppPath(path)).toBe(expected));
