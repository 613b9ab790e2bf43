/*
 * Pins down which photo, colour, letters and label a member's face gets. Rows are made from bare
 * profiles and go through withNames first, because faceMaker reads the full_name that is filled in
 * there.
 */
import type { GroupMemberRecord } from '@/core/records';
import { faceMaker, memberPhoto, memberPhotoColor } from './member-faces';
import { withNames } from './member-names';

// Empty objects are enough: loading member-faces pulls in members, which imports both modules, but
// nothing here calls them.
jest.mock('@/core/backend/client', () => ({}));
jest.mock('@/core/photos/seat-photos', () => ({}));

const member = (user_id: string, profile: object, seat: object = {}) =>
  withNames([{ user_id, profile, ...seat } as GroupMemberRecord])[0]!;

const seat = { seat_photo_url: 'seat.jpg', seat_photo_color: '#112233' };

// An empty avatar_url counts as no photo. A colour goes only with the photo that shows: an own
// photo without one gives null, not the seat's #112233, and a seat colour without a seat photo
// gives null too.
test.each([
  [{ avatar_url: 'own.jpg', avatar_color: '#445566' }, seat, 'own.jpg', '#445566'],
  [{ avatar_url: 'own.jpg', avatar_color: null }, seat, 'own.jpg', null],
  [{ avatar_url: '' }, seat, 'seat.jpg', '#112233'],
  [{}, { seat_photo_url: 'seat.jpg' }, 'seat.jpg', null],
  [{}, { seat_photo_color: '#112233' }, null, null],
])('a member with %j and %j shows %s, %s', (profile, seatPhoto, photo, color) => {
  const row = member('a', profile, seatPhoto);
  expect([memberPhoto(row), memberPhotoColor(row)]).toEqual([photo, color]);
});

test('faces of a group name everybody, also those who are not in its rows', () => {
  const faceOf = faceMaker(
    [
      member('a', { name: 'Sam' }),
      member('b', { name: 'Sue', is_placeholder: true }),
      member('c', { name: '' }),
    ],
    'a',
    'Housemate',
  );
  // 'c' has a row without a name, so its letters are '?'; 'x' has no row, so the lookup of its
  // letters finds undefined.
  expect(['a', 'b', 'c', 'x'].map(faceOf)).toEqual([
    { id: 'a', name: 'Sam', imageUrl: null, initials: 'SM', placeholder: false, label: 'Sam, you' },
    { id: 'b', name: 'Sue', imageUrl: null, initials: 'SU', placeholder: true, label: 'Sue' },
    { id: 'c', name: 'Housemate', imageUrl: null, initials: '?', placeholder: false, label: 'Housemate' },
    {
      id: 'x',
      name: 'Housemate',
      imageUrl: null,
      initials: undefined,
      placeholder: false,
      label: 'Housemate',
    },
  ]);
});

test('whoever has claimed a spot shares its letters', () => {
  const faceOf = faceMaker(
    [
      member('spot', { name: 'Eli Park', is_placeholder: true, merged_into: 'eli' }),
      member('eli', { name: 'Eli Park' }),
    ],
    'eli',
    'Housemate',
  );
  // The spot is left out when letters are given, then looked up under its merged_into, 'eli'.
  // Counted as well, it would be a second Eli Park to tell apart.
  expect(['spot', 'eli'].map((id) => faceOf(id).initials)).toEqual(['E', 'E']);
});
