import type { StoredExpense } from '../stored-expense';
import { type EditedExpense, editChanges, editRights } from './edit-rights';

const member = (user_id: string, fields: object = {}) =>
  ({ user_id, role: 'member', left_at: null, profile: { name: user_id }, ...fields }) as never;
const members = [member('Ada'), member('Ben'), member('Cai', { role: 'admin' })];

const pizza = {
  created_by: 'Ada',
  paid_by: 'Ben',
  settlement_id: null,
  description: 'Pizza',
  amount: 10,
  expense_date: '2025-03-04',
  purchased_at: null,
  category: 'unheard of',
  split_mode: 'equal',
  expense_splits: [
    { user_id: 'Ada', amount: 5 },
    { user_id: 'Ben', amount: 5 },
  ],
  expense_items: [],
} as unknown as StoredExpense;

const rightsOf = (meId: string, rule: string, fields: Partial<StoredExpense> = {}, of = members) =>
  editRights(
    { ...pizza, ...fields },
    { members: of, settings: { expense_changes: rule as never }, meId, firstName: (id) => id },
  );

test.each([
  ['Ada', 'owners', { access: 'owner', lockedRest: false, approverNames: 'you or Ben' }],
  ['Cai', 'owners', { access: 'none', lockedRest: true, categoryOpen: true }],
  ['Cai', 'anyone', { access: 'direct', needsApproval: false }],
  ['Cai', 'ask', { access: 'request', needsApproval: true, approverNames: 'Ada or Ben' }],
])('%s, where the rule is "%s", has %j', (meId, rule, rights) => {
  expect(rightsOf(meId, rule)).toMatchObject(rights);
});

test('a settled expense is closed, and admins stand in for owners who have left', () => {
  expect(rightsOf('Ada', 'anyone', { settlement_id: 's' })).toMatchObject({
    settled: true,
    lockedRest: true,
    categoryOpen: false,
  });
  const gone = [member('Ada', { left_at: 'x' }), member('Ben', { left_at: 'x' }), members[2]!];
  expect(rightsOf('Cai', 'owners', {}, gone)).toMatchObject({ access: 'owner', approverNames: 'you' });
});

describe('what counts as a change', () => {
  const amountsOpened = { forKey: '' };
  const prefill = { method: 'equal', outIds: [], weights: {}, amountsCents: null, byItemShared: null };
  const unchanged = {
    description: 'Pizza ',
    totalCents: 1000,
    payerId: 'Ben',
    expenseDate: '2025-03-04',
    paidTime: null,
    category: 'other',
    photoUri: null,
    lines: [],
    splits: {
      method: 'equal',
      outIds: [],
      weights: {},
      amountsHeld: amountsOpened,
      openedAmounts: amountsOpened,
    },
  } as unknown as EditedExpense;
  const compare = (fields: object, opened: object = {}, meId = 'Ada') =>
    editChanges(
      pizza,
      { ...unchanged, ...fields },
      { photoUrl: null, prefill: { ...prefill, ...opened } as never, linesKey: '[]' },
      { kept: new Map(), memberIds: ['Ada', 'Ben'], groupType: 'house', rights: rightsOf(meId, 'owners') },
    );
  const splits = (fields: object) => ({ splits: { ...unchanged.splits, ...fields } });

  test.each([
    ['nothing', {}, {}, { editChanged: false }],
    ['the category', { category: 'rent' }, {}, { editChanged: true, restChanged: false }],
    ['a time', { paidTime: '13:05' }, {}, { restChanged: true, resplit: false }],
    ['the amount', { totalCents: 1001 }, {}, { restChanged: true, resplit: true }],
    ['somebody unticked', splits({ outIds: ['Ada'] }), {}, { resplit: true }],
    [
      'weights that say the same',
      splits({ method: 'shares', weights: { Ada: 1 } }),
      { method: 'shares', weights: { Ada: 1, Ben: 1 } },
      { editChanged: false },
    ],
    [
      'amounts typed back to what they were',
      splits({
        method: 'amounts',
        amountsHeld: { forKey: 'touched' },
        amounts: {
          ready: true,
          splits: new Map([
            ['Ada', 500],
            ['Ben', 500],
          ]),
        },
      }),
      { method: 'amounts' },
      { editChanged: false },
    ],
    [
      'amounts that do not come to the total yet',
      splits({ method: 'amounts', amountsHeld: { forKey: 'touched' }, amounts: { ready: false } }),
      { method: 'amounts' },
      { resplit: true },
    ],
  ])('%s', (_, fields, opened, changes) => {
    expect(compare(fields, opened)).toMatchObject(changes);
  });

  test('whoever may only set the category changes nothing else', () => {
    expect(compare({ description: 'Pasta' }, {}, 'Cai')).toMatchObject({
      editChanged: false,
      restChanged: false,
    });
    expect(compare({ category: 'rent' }, {}, 'Cai')).toMatchObject({ editChanged: true, restChanged: false });
  });
});
