/*
 * Checks how version texts are compared, read from a look-up and turned into an offer.
 */
import { compareVersions, shouldOfferStoreVersion, storeVersionFromLookup } from './store-version';

// Parts count as numbers, so 10 beats 9; a missing part counts as 0 and a suffix is dropped.
test.each([
  ['1.10', '1.9', 1],
  ['1.2', '1.2.0', 0],
  ['2.0.1-beta', '2.0.1', 0],
  [' 1.2.3 ', '1.2.4', -1],
  ['v2', '1.0', null],
  ['1.', '1.0', null],
])('%s against %s', (first, second, answer) => {
  expect(compareVersions(first, second)).toBe(answer);
});

test('a store version is offered when it is newer and was not skipped', () => {
  const found = storeVersionFromLookup({ results: [{ version: ' 1.3.0 ' }] });
  expect(found).toBe('1.3.0');
  expect(shouldOfferStoreVersion({ storeVersion: found, installedVersion: '1.2.9' })).toBe(true);
  // Both sides are trimmed, so the trailing space still matches the skipped version.
  expect(
    shouldOfferStoreVersion({ storeVersion: found, installedVersion: '1.2.9', skippedVersion: '1.3.0 ' }),
  ).toBe(false);
  expect(shouldOfferStoreVersion({ storeVersion: '1.2.9', installedVersion: found })).toBe(false);
  for (const answer of [null, {}, { results: [] }, { results: [{ version: ' ' }] }]) {
    expect(storeVersionFromLookup(answer)).toBeNull();
  }
});
