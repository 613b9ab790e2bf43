/*
 * Pins the rules by which names become initials, labels and joined text, and by which one of two
 * photos is taken.
 */
import { friendPhoto, joinNames, namedFaces } from './faces';
import { rosterInitials } from './roster-initials';

// People who clash move on together to their next letters: Sam and Sue both start at S, then
// become SM and SU. Sam Lee and Sam Lu still clash at their last choice, SA, so the later one gets
// a number.
test.each([
  ['Sam, Sue', 'SM SU'],
  ['Ben, Bea, Tom', 'BN BE T'],
  ['Sam Lee, Sam Lu', 'SA SA2'],
  ['Alex Smith, Amy Stone, Al', 'AL AM AL2'],
  ['42, …', '? ?2'],
  ['Émile, Évа, 𐐨𐐩, O’Neil', 'ÉM ÉV 𐐀 O'],
  ['Eau, Eu, E', 'EA EU E'],
])('%s are drawn as %s', (names, initials) => {
  // The index serves as id, so that two people with equal names stay two entries in the map.
  const people = names.split(', ').map((name, index) => ({ id: String(index), name }));
  expect([...rosterInitials(people).values()].join(' ')).toBe(initials);
});

test('faces know who the viewer is', () => {
  const faces = namedFaces([
    { id: 'a', name: 'Sam', imageUrl: null, you: true },
    { id: 'b', name: '', imageUrl: 'b.jpg', you: false },
  ]);
  expect(faces).toEqual([
    { id: 'a', name: 'Sam', imageUrl: null, initials: 'S', label: 'Sam, you' },
    { id: 'b', name: '', imageUrl: 'b.jpg', initials: '?', label: '' },
  ]);
});

test.each([
  ['', ''],
  ['A', 'A'],
  ['AB', 'A & B'],
  ['ABCD', 'A, B, C & D'],
])('the names %j read %j', (names, text) => {
  expect(joinNames([...names])).toBe(text);
});

test('a friend’s own photo comes before the one given to them', () => {
  const signed = new Map([['sam.jpg', 'https://photos/sam']]);
  expect(friendPhoto({ avatar_path: 'sam.jpg' }, 'own', signed)).toBe('own');
  // An empty string counts as no photo, as null does.
  expect(friendPhoto({ avatar_path: 'sam.jpg' }, '', signed)).toBe('https://photos/sam');
  expect(friendPhoto({ avatar_path: 'bo.jpg' }, null, signed)).toBeNull();
});
