/*
 * Checks the tie-breaks of inOrderOfJoining on four rows, three of which share a joining date.
 */
import type { GroupMemberRecord } from '@/core/records';
import { inOrderOfJoining } from './members';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/photos/seat-photos', () => ({}));

test('whoever joined at the same moment stands by name', () => {
  const member = (name: string, joined_at: string, id: string) =>
    ({ id, joined_at, profile: { name } }) as GroupMemberRecord;
  // The ids run against the expected order: sorting the seats by id would give 10, 4, 3, so only
  // the names can produce 3, 4, 10.
  const members = [
    member('Seat 10', '2026-02-01', 'a'),
    member('Seat 4', '2026-02-01', 'b'),
    member('Zoe', '2026-01-01', 'd'),
    member('Seat 3', '2026-02-01', 'c'),
  ];
  expect(inOrderOfJoining(members).map(({ profile }) => profile?.name)).toEqual([
    'Zoe',
    'Seat 3',
    'Seat 4',
    'Seat 10',
  ]);
});
