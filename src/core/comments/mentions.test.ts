import type { GroupMemberRecord } from '@/core/records';
import { mentionHandles, resolveMentions, splitMentions } from './mentions';

test.each([
  ['@Ada, ask @ben_2 and @ADA', ['ada', 'ben_2']],
  ['mail ada@example.com', []],
  ['@ab is too short', []],
  [`@${'a'.repeat(21)} is too long`, []],
  ['(@cleo)', ['cleo']],
])('%j mentions %j', (text, handles) => {
  expect(mentionHandles(text)).toEqual(handles);
});

test('only members with an account who are still here can be mentioned', () => {
  const member = (username: string | null, rest: object = {}, left_at: string | null = null) =>
    ({ user_id: `id of ${username}`, left_at, profile: { username, ...rest } }) as GroupMemberRecord;
  const members = [
    member('Ben'),
    member('ada'),
    member('gone', {}, '2026-01-01T00:00:00Z'),
    member('seat', { is_placeholder: true }),
    member(null),
  ];

  expect(resolveMentions('@ADA @ada @ben @gone @seat @nobody', members)).toEqual(['id of Ben', 'id of ada']);
});

test('a text is cut at known mentions and loses nothing', () => {
  const known = new Set(['ada', 'ben']);
  const runs = splitMentions('Hi @Ada! cc @zoe,@BEN', known);

  expect(runs).toEqual([
    { text: 'Hi ', mention: false },
    { text: '@Ada', mention: true },
    { text: '! cc @zoe,', mention: false },
    { text: '@BEN', mention: true },
  ]);
  expect(splitMentions('', known)).toEqual([]);
});
