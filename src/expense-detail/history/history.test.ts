/*
 * Checks how history records are gathered into edits, worded as sentences and reduced to share
 * changes per person, along with the formatting of times. The records and snapshots come from
 * small builders with fixed defaults, so each case spells out only the fields it is about. Most
 * cases go through the same functions that the history view uses, from groupHistory to changeLines
 * and personBlock.
 */
import { longWhen, shortWhen } from '../times';
import { changeLines, entryLines } from './change-lines';
import { groupHistory, groupOf } from './groups';
import { personBlock } from './person-block';
import type { ExpenseHistoryRecord, ExpenseSnapshot, HistoryChange } from './records';

/**
 * A fixed instant from which the rows are offset in minutes, so that gaps between them don't
 * depend on when the tests run.
 */
const START = Date.parse('2025-01-05T04:04:00.000Z');

/**
 * The defaults describe a plain edit by ana that can join its neighbours. The given fields are
 * spread last and so win over them.
 */
const row = (id: string, minutes = 0, fields: Partial<ExpenseHistoryRecord> = {}): ExpenseHistoryRecord => ({
  id,
  expense_id: 'expense',
  created_at: new Date(START + minutes * 60_000).toISOString(),
  kind: 'edit',
  actor_id: 'ana',
  approved_by: null,
  legacy: false,
  changes: [],
  before: null,
  after: null,
  photo_removed_paths: null,
  photo_removed_reason: null,
  ...fields,
});

/**
 * The amount is the sum of the splits unless a case overrides it: ana 100, ben 0 and cai 900 make
 * 1000.
 */
const snapshot = (
  splits: Record<string, number>,
  fields: Partial<ExpenseSnapshot> = {},
): ExpenseSnapshot => ({
  amount_cents: Object.values(splits).reduce((sum, cents) => sum + cents, 0),
  splits,
  deleted: false,
  ...fields,
});

/**
 * Ana plays the viewer, which is why sentences call her “You”. An id that isn't listed here is
 * worded as “Former”.
 */
const NAMES: Record<string, string> = { ana: 'You', ben: 'Ben', cai: 'Cai' };
const wording = { nameOf: (id: string) => NAMES[id] ?? 'Former', currency: 'AUD', currentPhoto: 'now.jpg' };
/**
 * The one change is put in after the other fields, so it replaces any list of changes passed along
 * with them.
 */
const textsOf = (change: HistoryChange, fields: Partial<ExpenseHistoryRecord> = {}) =>
  entryLines(row('a', 0, { ...fields, changes: [change] }), wording).map(({ text }) => text);

describe('edits', () => {
  // Writes each group as its joined ids, oldest first inside a group, with the newest group in
  // front.
  const idsOf = (...rows: ExpenseHistoryRecord[]) =>
    groupHistory(rows).map(({ entries }) => entries.map(({ id }) => id).join(''));

  it('holds one person’s changes together as long as each follows the last within ten minutes', () => {
    // The rows arrive out of order and are sorted first. The gaps are then 9, 9 and 10 minutes: c
    // joins although it is 18 minutes after a, since the gap is measured from the latest row, and
    // d stays out because exactly ten minutes is no longer under the limit.
    expect(idsOf(row('c', 18), row('a'), row('b', 9), row('d', 28))).toEqual(['d', 'abc']);
    // A group takes over the id and time of each row that joins it, so here both are those of b.
    // The row with the blank id serves only to work out the time at nine minutes.
    expect(groupHistory([row('a'), row('b', 9)])[0]).toMatchObject({ id: 'b', at: row('', 9).created_at });
  });

  // The odd row always sits in the middle. It can't join a, and c can't join it; nor does c reach
  // back to a, two minutes earlier, because a row is compared with the latest group only.
  it.each<[string, Partial<ExpenseHistoryRecord>]>([
    ['another person', { actor_id: 'ben' }],
    ['an approval', { approved_by: 'ben' }],
    ['the older form', { legacy: true }],
    ['an unknown kind', { kind: 'merge' as never }],
  ])('keeps %s apart', (_, fields) => {
    expect(idsOf(row('a'), row('b', 1, fields), row('c', 2))).toEqual(['c', 'b', 'a']);
  });

  // Deletions and restorations are filtered out before grouping, so the one at b doesn't split a
  // from c. Looking up its id afterwards finds no group, the same answer as for a null id.
  it('shows no deletion or return, and finds the edit of any other row', () => {
    const gone = row('b', 1, { kind: 'delete' });
    expect(idsOf(row('a'), gone, row('c', 2), row('d', 3, { kind: 'restore' }))).toEqual(['ac']);
    const groups = groupHistory([row('a'), gone, row('c', 2)]);
    expect(groupOf(groups, 'a')).toBe(groups[0]);
    expect(groupOf(groups, 'b')).toBeNull();
    expect(groupOf(groups, null)).toBeNull();
  });

  // One row of another kind turns the whole group into an edit, whichever of the two came first.
  it('calls an edit a late join only when all of it is', () => {
    const late = { kind: 'late_join' } as const;
    expect(groupHistory([row('a', 0, late), row('b', 1, late)])[0]?.kind).toBe('late_join');
    expect(groupHistory([row('a', 0, late), row('b', 1)])[0]?.kind).toBe('edit');
    expect(groupHistory([row('a'), row('b', 1, late)])[0]?.kind).toBe('edit');
  });
});

describe('sentences', () => {
  // Besides the usual wording, the table pins down loose input: an amount given as text, a split
  // mode without a label, a missing price that reads as $0.00, and an empty owner list that means
  // shared. For dates, the plain from_date and to_date decide when they are present, even if the
  // timestamps are equal. For units, null stands for equal parts and a person who is absent counts
  // as 0, unless the other side held only nulls.
  it.each<[HistoryChange, string]>([
    [{ field: 'amount', from: 1000, to: '1250' }, 'Amount $10.00 → $12.50'],
    [{ field: 'payer', from: 'ben', to: 'ana' }, 'Paid by You, not Ben'],
    [{ field: 'split_mode', from: 'equal', to: 'new' }, 'Split Equally → new'],
    [
      { field: 'item_owner', item: 'Milk', price_cents: 450, from: [], to: [] },
      'Milk · $4.50 moved to shared',
    ],
    [
      { field: 'item_owner', item: 'Milk', price_cents: 450, from: [], to: ['ben'] },
      'Milk · $4.50 moved to Ben',
    ],
    [
      { field: 'item_owner', item: 'Milk', from: ['ben'], to: ['ana', 'ben', 'cai'] },
      'Milk · $0.00 moved from Ben to You, Ben and Cai',
    ],
    [{ field: 'item_added', item: 'Tea', to: 300, owners: ['cai'] }, 'Added Tea · $3.00 for Cai'],
    // Ben has claimed a spot that shared it too.
    [{ field: 'participants', from: ['ana', 'ben', 'ben'], to: ['ana'] }, 'Took Ben off the split'],
    [{ field: 'item_removed', item: 'Tea', from: 300 }, 'Removed Tea · $3.00'],
    [{ field: 'item_price', item: 'Tea', from: 300, to: 350 }, 'Tea $3.00 → $3.50'],
    [
      { field: 'billing_period', from: null, to: { start: '2025-06-01', end: '2025-06-30' } },
      'Billing period 1 June 2025 – 30 June 2025',
    ],
    [{ field: 'description', to: 'Gas' }, 'Renamed “” → “Gas”'],
    [{ field: 'vendor', from: '', to: 'Aldi' }, 'Shop — → Aldi'],
    [{ field: 'date', from_date: '2025-01-05', to_date: '2025-01-06' }, 'Date 5 Jan 2025 → 6 Jan 2025'],
    [
      { field: 'date', from: '2025-01-05T02:00:00Z', to: '2025-01-05T03:00:00Z' },
      'Changed the time it was paid',
    ],
    [
      {
        field: 'date',
        from: '2025-01-05T02:00:00Z',
        to: '2025-01-05T02:00:00Z',
        from_date: '2025-01-05',
        to_date: '2025-01-04',
      },
      'Date 5 Jan 2025 → 4 Jan 2025',
    ],
    [{ field: 'category', from: 'household', to: 'eating_out' }, 'Category Household → Eating out'],
    [
      { field: 'item_units', item: 'Beer', from: { ben: 2, ana: 1 }, to: { ana: 3 } },
      'Beer: You 1 → 3, Ben 2 → 0',
    ],
    [
      { field: 'item_units', item: 'Beer', from: { ben: null }, to: { ben: 2, cai: 1 } },
      'Beer: Ben 2, Cai 1',
    ],
    [
      { field: 'item_units', item: 'Beer', from: { ben: 2, cai: 1 }, to: { ben: null, cai: null } },
      'Beer: equal parts for Ben and Cai',
    ],
  ])('%j reads %s', (change, text) => expect(textsOf(change)).toEqual([text]));

  // An unknown field yields no sentence in a current record, but in the older form it is printed
  // under its raw name, with null as empty text.
  it('passes over a field that it doesn’t know, and words rows of the older form plainly', () => {
    expect(textsOf({ field: 'mood', from: 1 })).toEqual([]);
    expect(textsOf({ field: 'mood', from: 1, to: null }, { legacy: true })).toEqual(['mood: 1 → ']);
    expect(textsOf({ field: 'category', from: 'household', to: 'eating_out' }, { legacy: true })).toEqual([
      'category: Household → Eating out',
    ]);
  });

  // Shares of 3333 and 3334 still count as equal, since a cent is left over when 10000 is split
  // three ways; the note quotes $33.34. The keys number the sentences within the record's field,
  // and the list of people hangs on the first sentence alone.
  it('tells who joined and left a split, and what that did to an equal share', () => {
    const change = { field: 'participants', from: ['ana', 'ben'], to: ['cai', 'ana'] };
    const before = snapshot({ ana: 3333, ben: 3333, cai: 3334 });
    const after = snapshot({ ana: 5000, cai: 5000 });
    const lines = entryLines(row('a', 0, { changes: [change], before, after }), wording);
    expect(lines).toMatchObject([
      {
        key: 'a:participants:0',
        text: 'Added Cai to the shared split',
        note: 'Everyone’s shared cut went from $33.34 to $50.00.',
        people: [
          { userId: 'cai', state: 'added' },
          { userId: 'ana', state: 'kept' },
          { userId: 'ben', state: 'removed' },
        ],
      },
      { key: 'a:participants:1', text: 'Took Ben off the split' },
    ]);
    expect(lines[1]).not.toHaveProperty('people');

    // Shares of 3000 and 4000 were not equal before, so there is no single shared cut to quote and
    // the note is absent. The same two people in another order are no change at all.
    const uneven = snapshot({ ana: 3000, ben: 4000 });
    const [line] = entryLines(row('a', 0, { changes: [change], before: uneven, after }), wording);
    expect(line?.note).toBeUndefined();
    expect(textsOf({ ...change, to: ['ben', 'ana'] })).toEqual([]);
  });

  // The path now.jpg is also the current photo in the wording, so it counts as present even when
  // listed among the removed paths. Removed paths without a reason are put down to settlement. A
  // reason without any paths still marks the old photo as gone.
  it('knows which receipt photos are gone', () => {
    const photo = (fields: Partial<ExpenseHistoryRecord>) =>
      entryLines(
        row('a', 0, { changes: [{ field: 'photo', from: 'old.jpg', to: 'now.jpg' }], ...fields }),
        wording,
      )[0]?.photo;
    expect(photo({})).toMatchObject({ beforeGone: false, afterGone: false, removed: null });
    expect(photo({ photo_removed_paths: ['old.jpg', 'now.jpg'] })).toMatchObject({
      beforeGone: true,
      afterGone: false,
      removed: 'settlement',
    });
    expect(photo({ photo_removed_reason: 'account' })).toMatchObject({
      beforeGone: true,
      removed: 'account',
    });
  });

  // The shop was changed first, yet the sentence about the new split leads, because sentences that
  // concern money go before the others.
  it('says why a bill was split again, and puts money first', () => {
    const [group] = groupHistory([
      row('a', 0, { changes: [{ field: 'vendor', to: 'Aldi' }] }),
      row('b', 1, { changes: [{ field: 'resplit', subject: 'ana', away_days: 2 }] }),
    ]);
    expect(changeLines(group!, wording)).toMatchObject([
      { text: 'Re-split by days home', note: 'You’re away 2 days', money: true },
      { text: 'Shop — → Aldi', money: false },
    ]);
  });
});

describe('shares', () => {
  // The two snapshots sit on different rows a minute apart. They form one group, so personBlock
  // has to read before from its first entry and after from its last.
  const block = (before: ExpenseSnapshot, after: ExpenseSnapshot, viewer?: string) =>
    personBlock(groupHistory([row('a', 0, { before }), row('b', 1, { after })])[0]!, viewer);

  // Ben's old share of 0 still makes him an old sharer, while dan had none and comes last in spite
  // of the largest change. Between cai and ben the size decides, 800 against 500. The totals are
  // the sums of the splits, 1000 and 5650.
  it('puts the viewer first, then old sharers by the size of the change', () => {
    const before = snapshot({ ana: 100, ben: 0, cai: 900 });
    const after = snapshot({ dan: 5000, cai: 100, ben: 500, ana: 50 });
    expect(block(before, after, 'ana')).toEqual({
      people: [
        { userId: 'ana', from: 100, to: 50, delta: -50 },
        { userId: 'cai', from: 900, to: 100, delta: -800 },
        { userId: 'ben', from: 0, to: 500, delta: 500 },
        { userId: 'dan', from: null, to: 5000, delta: 5000 },
      ],
      total: { from: 1000, to: 5650 },
    });
  });

  // Equal shares give an empty list rather than a null block. Once the expense is deleted its
  // splits are ignored, so ana goes from 100 to null although her split is still recorded.
  it('counts nobody in a deleted expense', () => {
    const same = snapshot({ ana: 100 });
    expect(block(same, same)?.people).toEqual([]);
    expect(block(same, snapshot({ ana: 100 }, { deleted: true }))?.people).toEqual([
      { userId: 'ana', from: 100, to: null, delta: -100 },
    ]);
  });
});

// The total stays 1000 while 200 moves from ben to ana. Where no listed change accounts for that,
// a sentence about shares is put in front; a change of amount accounts for it, so the sentence is
// dropped.
test('other amounts between the same people are told as such', () => {
  const moved = { before: snapshot({ ana: 500, ben: 500 }), after: snapshot({ ana: 700, ben: 300 }) };
  const texts = (...changes: HistoryChange[]) =>
    entryLines(row('a', 0, { ...moved, changes }), wording).map(({ text }) => text);
  const shares = 'Shares: You $5.00 → $7.00, Ben $5.00 → $3.00';
  expect(texts()).toEqual([shares]);
  expect(texts({ field: 'description', from: 'A', to: 'B' })).toEqual([shares, 'Renamed “A” → “B”']);
  expect(texts({ field: 'amount', from: 900, to: 1000 })).toEqual(['Amount $9.00 → $10.00']);
});

// The date is built from local parts, where month 0 is January, and is formatted in local time
// again. The expected texts therefore hold in whatever time zone the test runs.
test('times read the same on every phone', () => {
  const local = new Date(2025, 0, 5, 15, 4).toISOString();
  expect(shortWhen(local)).toBe('5 Jan, 3:04 pm');
  expect(longWhen(local)).toBe('Sun, 5 Jan 2025 · 3:04 pm');
});
