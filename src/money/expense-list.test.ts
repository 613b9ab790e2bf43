/*
 * Covers what the expense feed does with its rows: filtering, offering filter choices, searching,
 * sorting, and the view state shared between screens. Most tests build rows with the expense
 * helper and hand them to plain functions. The last one works on state held in the expense-view
 * module, so its steps depend on each other and must run in the order written.
 */
import {
  EMPTY_FILTER,
  type ExpenseFilter,
  feedEmptyState,
  filterOptions,
  matchesFilter,
  peopleOptions,
  showLabel,
  splitPeopleOptions,
  toggleSplit,
  withSelected,
} from './expense-filter';
import { dateWords, matchesSearch, searchTokens } from './expense-search';
import { feedRows, sortOption } from './expense-sort';
import {
  clearFilters,
  getExpenseFilter,
  getExpenseSort,
  getFilterPool,
  noteFilterScope,
  resetFilterAndSort,
  setExpenseFilter,
  setExpenseSort,
  setFilterPool,
  subscribeToExpenseFilter,
} from './expense-view';
import type { ExpenseRecord } from './records';

/**
 * The shares map user ids to amounts and become expense_splits. The fields are spread last, so
 * they override every default, including the splits built from the shares.
 */
const expense = (fields: Partial<ExpenseRecord>, shares: Record<string, number> = {}): ExpenseRecord => ({
  id: 'e',
  house_id: 'h',
  paid_by: 'bo',
  created_by: 'bo',
  description: 'weekly shop',
  amount: 12.5,
  expense_date: '2024-03-05',
  category: 'groceries',
  split_mode: 'equal',
  settlement_id: null,
  created_at: '2024-03-05T10:00:00Z',
  expense_splits: Object.entries(shares).map(([user_id, amount]) => ({ expense_id: 'e', user_id, amount })),
  ...fields,
});
const filter = (fields: Partial<ExpenseFilter>): ExpenseFilter => ({ ...EMPTY_FILTER, ...fields });

// Each row gives a name, an expense, the conditions to set and whether it passes. The default
// expense is paid by 'bo' and split equally, so a case names only what differs from that.
test.each<[string, ExpenseRecord, Partial<ExpenseFilter>, boolean]>([
  ['no conditions', expense({}), {}, true],
  ['a share of nothing', expense({}, { ana: 0 }), { people: ['ana'] }, false],
  ['a share', expense({}, { ana: 1 }), { people: ['ana'] }, true],
  ['paid by one of the people', expense({}), { people: ['bo'] }, true],
  ['another payer', expense({}, { ana: 1 }), { payers: ['ana'] }, false],
  ['a trip’s category', expense({ category: 'food' }), { categories: ['other'] }, true],
  ['another way to split', expense({}), { splits: ['selected'] }, false],
  ['people of other splits', expense({}), { splitPeople: ['ana'] }, true],
  [
    'all of the people',
    expense({ split_mode: 'selected' }, { ana: 1, cy: 1 }),
    { splitPeople: ['ana', 'cy'] },
    true,
  ],
  [
    'one of the people',
    expense({ split_mode: 'selected' }, { ana: 1 }),
    { splitPeople: ['ana', 'cy'] },
    false,
  ],
])('filter: %s', (_, row, conditions, passes) => {
  expect(matchesFilter(row, filter(conditions))).toBe(passes);
});

/**
 * Two current members and two former ones. 'unseen' has no part in the expenses below and must
 * therefore stay out of every list of options.
 */
const members = [
  { user_id: 'ana', left_at: null },
  { user_id: 'left', left_at: '2024-01-01' },
  { user_id: 'unseen', left_at: '2024-01-01' },
  { user_id: 'me', left_at: null },
];
/**
 * 'stranger' and 'guest' are no members at all: the first pays but has a share of 0, the second
 * only has a share. 'food' is not a house category and is offered as 'other'.
 */
const rows = [
  expense({ paid_by: 'stranger', split_mode: 'selected' }, { left: 5, me: 5, stranger: 0 }),
  expense({ paid_by: 'left', category: 'food' }, { guest: 1 }),
];

test('the filter screen offers whoever and whatever can be found', () => {
  // Current members come first even without an expense, then the former member who paid, then the
  // payer who is no member.
  const options = filterOptions(rows, members);
  expect(options).toEqual({
    payers: ['ana', 'me', 'left', 'stranger'],
    categories: ['groceries', 'other'],
    splits: ['equal', 'selected'],
  });
  // Chosen values that no row has are added: 'rent' and 'custom' slot into the fixed order, while
  // the unknown payer 'x' goes to the end.
  expect(withSelected(options, filter({ categories: ['rent'], payers: ['x'], splits: ['custom'] }))).toEqual({
    payers: ['ana', 'me', 'left', 'stranger', 'x'],
    categories: ['groceries', 'rent', 'other'],
    splits: ['equal', 'custom', 'selected'],
  });
  // The viewer leads the list even as a former member. 'ana' is both a member and chosen, yet
  // appears once.
  expect(peopleOptions(rows, members, filter({ people: ['x', 'ana'] }), 'left')).toEqual([
    'left',
    'ana',
    'me',
    'stranger',
    'guest',
    'x',
  ]);
  // An empty user id counts as no viewer, so the members keep their own order.
  expect(peopleOptions([], members, EMPTY_FILTER, '')).toEqual(['ana', 'me']);
  // Only the first row is split between some people. 'ana' has no share in it and 'stranger' has a
  // share of 0, so neither is offered.
  expect(splitPeopleOptions(rows, members)).toEqual(['me', 'left']);
});

test('turning "Some people" off forgets them', () => {
  const chosen = filter({ splits: ['selected'], splitPeople: ['ana'] });
  // Adding a second mode keeps the chosen people, because 'selected' is still on; taking
  // 'selected' away empties both lists.
  expect(toggleSplit(chosen, 'equal')).toEqual({ ...chosen, splits: ['selected', 'equal'] });
  expect(toggleSplit(chosen, 'selected')).toEqual(EMPTY_FILTER);
});

test('the button tells what the filter leaves', () => {
  const settled = expense({ settlement_id: 's' });
  // Open expenses decide the text first: the settled row beside the open one is not counted, and
  // settled rows are mentioned only when no open one passes.
  expect([
    showLabel([expense({}), settled], EMPTY_FILTER),
    showLabel([settled, settled, settled], EMPTY_FILTER),
    showLabel([settled], filter({ payers: ['x'] })),
  ]).toEqual(['Show 1 expense', 'Show 3 settled', 'No matches']);
  expect(
    [
      { all: 0, open: 0, shown: 0, narrowed: true },
      { all: 2, open: 0, shown: 2, narrowed: false },
      { all: 2, open: 1, shown: 2, narrowed: false },
      { all: 2, open: 1, shown: 0, narrowed: true },
      // Only the settled part has a match.
      { all: 2, open: 1, shown: 1, narrowed: true },
    ].map(feedEmptyState),
  ).toEqual(['nothing-logged', 'all-settled', null, 'no-matches', null]);
});

test.each([
  ['Woolies', true],
  ["woolworth's", true],
  ['12.50', true],
  ['$12', true],
  ['YESTERDAY tue', true],
  ['5/3', true],
  ['bobby', true],
  ['oat milk', true],
  [' - . ', true],
  ['today', false],
  ['weekly rent', false],
])('searching "%s" finds the shopping: %p', (typed, found) => {
  const row = expense({ vendor: 'Woolworths', expense_items: [{ name: 'Oat-milk' }] });
  const context = { nameOf: () => 'Bobby', currency: 'AUD', today: '2024-03-06' };
  expect(matchesSearch(row, searchTokens(typed), context)).toBe(found);
  // Here the search runs on the expense's own day. The same row object was searched with another
  // day just before, so a kept text that ignored the day would still contain "yesterday".
  const tomorrow = { ...context, today: '2024-03-05' };
  expect(matchesSearch(row, searchTokens('yesterday'), tomorrow)).toBe(false);
});

test('a date is found by all its names', () => {
  expect(dateWords('2024-03-05', '2024-03-06')).toBe(
    '2024-03-05 5 march mar tuesday tue 5/3 5 march yesterday',
  );
});

test.each([
  ['newest', 'dcba'],
  ['unknown', 'dcba'],
  ['oldest', 'abcd'],
  ['highest', 'dbca'],
  ['lowest', 'cadb'],
  ['loggedNewest', 'cbad'],
  ['loggedOldest', 'dabc'],
])('sorted by %s', (key, order) => {
  const row = (id: string, expense_date: string, created_at: string | null, amount: number) => ({
    id,
    expense_date,
    created_at,
    amount,
  });
  // b and c share a date, a and c as well as b and d an amount, and d has no logging time, so
  // tie-breaks decide several orders. For 'highest', d and b tie at 9 and d has the later date; c
  // beats a at 5 likewise, giving 'dbca'.
  const list = [row('a', '1', '1', 5), row('b', '2', '2', 9), row('c', '2', '3', 5), row('d', '3', null, 9)];
  const sorted = feedRows(list, key);
  expect(sorted.map(({ expense: { id } }) => id).join('')).toBe(order);
  expect(sorted.map(({ separator }) => separator)).toEqual([null, 'hairline', 'hairline', 'hairline']);
});

test('feed and filter screen share one view, which is forgotten with the house', () => {
  const heard = jest.fn();
  const stop = subscribeToExpenseFilter(heard);
  const pool = { all: [expense({})], searched: [] };
  expect(noteFilterScope('me', 'h1')).toBe(false);
  // This filter has no list of people, and reading it back must give an empty one.
  setExpenseFilter({ payers: ['ana'], categories: [], splits: [], splitPeople: [] });
  expect(getExpenseFilter()).toEqual(filter({ payers: ['ana'] }));
  setFilterPool(pool);
  setFilterPool({ ...pool });
  // Three setters have run but only two notices are expected: the second pool is a copy that holds
  // the same two arrays.
  expect(heard).toHaveBeenCalledTimes(2);

  setExpenseSort('highest');
  expect(noteFilterScope('me', 'h1')).toBe(false);
  expect(noteFilterScope('me', 'h2')).toBe(true);
  // Moving to another house empties the filter and the pool, but the chosen sort order stays.
  expect([getExpenseFilter(), getFilterPool().all, getExpenseSort()]).toEqual([EMPTY_FILTER, [], 'highest']);
  expect(heard).toHaveBeenCalledTimes(3);

  setFilterPool(pool);
  resetFilterAndSort();
  // A reset differs from a change of house: the sort returns to its default while the loaded pool
  // stays.
  expect([getFilterPool(), sortOption(getExpenseSort()).label]).toEqual([pool, 'Newest first']);
  stop();
  clearFilters();
  // The pool and the reset bring the count from 3 to 5; clearFilters runs after stop() and must no
  // longer reach the listener.
  expect(heard).toHaveBeenCalledTimes(5);
});
