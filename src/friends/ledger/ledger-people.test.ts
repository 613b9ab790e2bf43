import type { LedgerLine } from '@/money/friend-ledger';
import type { LedgerFriendRecord } from '@/money/records';
import { ledgerPeople, maybeSamePeople, nameOnlyMatch, personInitials } from './ledger-people';

const friend = (id: string, fields: Partial<LedgerFriendRecord> = {}) =>
  ({ id, name: id, linked_user_id: null, ...fields }) as LedgerFriendRecord;

test('who owes the most comes first, then whom the user owes, then who is square; without lines nobody', () => {
  const line = (friendId: string, cents: number, occurred_on: string) =>
    ({ friendId, cents, entry: { occurred_on, created_at: '' } }) as LedgerLine;
  const lines = [
    line('square', 100, '2026-03-01'),
    line('square', -100, '2026-03-02'),
    line('owed', -900, '2026-03-01'),
    line('older', 500, '2026-03-01'),
    line('b', 500, '2026-03-02'),
    line('a', 500, '2026-03-02'),
  ];
  const people = ledgerPeople(
    ['none', 'square', 'owed', 'older', 'b', 'a'].map((id) => friend(id)),
    lines,
  );
  expect(people.map(({ friend: { id }, cents }) => [id, cents])).toEqual([
    ['a', 500],
    ['b', 500],
    ['older', 500],
    ['owed', -900],
    ['square', 0],
  ]);
});

test.each([
  ['', '?'],
  ['42 !', '?'],
  ['élodie', 'É'],
  ['ana de souza', 'AS'],
  ['Sam 2', 'S'],
])('the initials of %j are %j', (name, initials) => expect(personInitials(name)).toBe(initials));

test('an account takes over the row that bears its name or username, never a linked one', () => {
  const friends = [friend('1', { name: 'Sam Lee', linked_user_id: 'x' }), friend('2', { name: ' sam lee ' })];
  expect(nameOnlyMatch(friends, 'Sam Lee ')?.id).toBe('2');
  expect(nameOnlyMatch([friend('3', { name: '@SamL' })], 'Samuel', 'saml')?.id).toBe('3');
  expect(nameOnlyMatch([friend('4', { name: '' })], ' ', null)).toBeNull();
});

test('a first name, or the beginning of one, may mean somebody who shares a ledger, unless the row is for another account', () => {
  const ada = friend('ada', { name: 'Ada Park', person: 'x', linked_user_id: 'x' });
  const [cousin, mailed] = [
    friend('cousin', { name: 'ada' }),
    friend('mailed', { name: 'Ada P', person: 'a@x.org' }),
  ];
  const parted = { person: 'z', unlinked_at: '2026-03-01' };
  const friends = [
    ada,
    cousin,
    mailed,
    friend('asked', { name: 'Ada', person: 'y' }),
    friend('Ben'),
    friend('nickname', { name: 'Ad' }),
    friend('initial', { name: 'A' }),
    friend('wrong opener', { ...parted, name: 'Ada' }),
    friend('namesake', { ...parted, name: 'Ada Lane' }),
  ];
  const pairs = (row: LedgerFriendRecord, account?: string) =>
    maybeSamePeople(row, friends, account).map(({ named, shared }) => `${named.id} ${shared.id}`);
  const maybe = ['cousin ada', 'mailed ada', 'nickname ada', 'wrong opener ada'];
  expect(pairs(ada)).toEqual(maybe);
  expect(pairs(ada, 'Benjamin Ray').filter((pair) => !maybe.includes(pair))).toEqual(['Ben ada']);
  expect(friends.slice(1).flatMap((row) => pairs(row))).toEqual(maybe);
});
