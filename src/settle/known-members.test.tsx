/*
 * Checks the short names that useKnownMembers gives, with the ledger's answer fixed by a mock.
 */
import { renderHook } from '@testing-library/react-native';
import type { GroupMemberRecord } from '@/core/records';
import { useKnownMembers } from './known-members';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
// Knows a name for 'gone' but none for 'unknown', which covers both cases of a deleted account.
jest.mock('@/core/data/use-focus-data', () => ({
  useFocusData: () => ({ data: new Map([['gone', 'Gus Ray']]) }),
}));

const member = (user_id: string, name: string, deleted_at: string | null = null) =>
  ({
    user_id,
    short_name: name.split(' ')[0],
    full_name: name,
    profile: { name, deleted_at },
  }) as GroupMemberRecord;

test('people are called as the user knows them, and told apart from others on the same screen', async () => {
  const travellers = [
    member('bell', 'Anna Bell'),
    member('gone', 'Former housemate', '2026-01-05'),
    member('unknown', 'Former traveller', '2026-01-05'),
  ];
  // Anna Berg is no traveller but shares a first name with Anna Bell, who therefore needs her full
  // name. Gus comes from Gus Ray.
  const housemates = [member('bell', 'Anna Bell'), member('berg', 'Anna Berg')];
  const { result } = await renderHook(() => useKnownMembers(travellers, housemates));
  expect(result.current.map(({ short_name }) => short_name)).toEqual(['Anna Bell', 'Gus', 'Former']);
});
