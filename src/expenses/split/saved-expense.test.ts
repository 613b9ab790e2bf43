/*
 * Checks that a saved expense can be read back, changed and saved again without anybody's share
 * shifting. The first tests take small bills worked out by hand through `splitPrefill`,
 * `keptShares`, `derivedSharedIds` and the saved lines. The long one makes up receipts from a
 * seed, saves them, opens them again and compares the same change made before and after. Shares
 * are written in cents here, but stored rows and line prices are in whole currency units.
 */
import { withKept } from '@/money/kept-shares';
import { shareRows } from '@/money/split';
import { byItemPreview, byItemSave, type LineState, type ReceiptLine } from '@/receipts';
import { Dice } from '../../../local/dice';
import type { StoredExpense } from '../stored-expense';
import { keptShares } from './kept-shares';
import { linesFromSaved, linesKey, withSavedIds } from './saved-lines';
import { derivedSharedIds, editDaysSplit, editPeriod, sameCents, splitPrefill } from './saved-split';

const members = ['a', 'b', 'c'];

/**
 * The amount is the sum of the shares unless `fields` replaces it. The cast hides that other
 * columns are absent, so code that starts to read one gets undefined here.
 */
const expense = (shares: Record<string, number>, fields: Partial<StoredExpense> = {}) =>
  ({
    amount: Object.values(shares).reduce((sum, cents) => sum + cents, 0) / 100,
    paid_by: 'a',
    expense_date: '2024-02-10',
    split_mode: 'equal',
    expense_splits: Object.entries(shares).map(([user_id, cents]) => ({ user_id, amount: cents / 100 })),
    expense_items: [],
    ...fields,
  }) as unknown as StoredExpense;

let count = 0;
/**
 * Owners make a line personal. `fields` comes last, so a test can also build a personal line that
 * names nobody.
 */
const row = (name: string, price: number, owners: string[] = [], fields: object = {}) =>
  ({
    id: `row-${count++}`,
    name,
    price,
    is_personal: owners.length > 0,
    personal_user_id: owners[0] ?? null,
    personal_user_ids: owners.length ? owners : null,
    owner_units: null,
    quantity: null,
    unit_price: null,
    unit: null,
    source: 'scan',
    ...fields,
  }) as StoredExpense['expense_items'][number];

// In the second case with weights, b has a share but no weight and counts as 1, while c has
// neither and gets 0. The custom bill has no lines: 700, 300 and 0 lie too far from their mean of
// 333 for all three to have shared, so those who paid something did.
test.each([
  ['equal', {}, { method: 'equal', outIds: ['c'] }],
  ['shares', { split_weights: { a: 2, b: 1 } }, { method: 'shares', weights: { a: 2, b: 1, c: 0 } }],
  ['shares', { split_weights: { a: 2 } }, { method: 'shares', weights: { a: 2, b: 1, c: 0 } }],
  ['shares', { split_weights: {} }, { method: 'amounts', amountsCents: { a: 700, b: 300, c: 0 } }],
  ['custom', {}, { method: 'items', byItemShared: ['a', 'b'] }],
  ['prorated', {}, { method: 'days' }],
])('a split stored as %s with %j opens as %j', (split_mode, fields, prefill) => {
  const stored = expense({ a: 700, b: 300 }, { split_mode, ...fields } as Partial<StoredExpense>);
  expect(splitPrefill(stored, members)).toMatchObject(prefill);
});

test('whoever has left keeps their share, and the others divide the rest', () => {
  const kept = keptShares(expense({ a: 500, b: 700, gone: 800 }), members);
  expect([...kept]).toEqual([['gone', 800]]);
  const divided = (cents: number, shares: Record<string, number>, sharers?: string[]) =>
    Object.fromEntries(withKept(cents, new Map(Object.entries(shares)), kept, sharers));
  // The 800 is already covered by 2600 − 1800. In the next case the receipt asks 1000 of `gone`,
  // so the 200 above their 800 is split between a and b.
  expect(divided(2600, { a: 900, b: 900 })).toEqual({ a: 900, b: 900, gone: 800 });
  // Receipt lines know nothing of who has left.
  expect(divided(3000, { a: 1000, b: 1000, gone: 1000 })).toEqual({ a: 1100, b: 1100, gone: 800 });
  // Only 200 is left beside the kept 800. b has too little to give up half of the difference, so b
  // stops at 0 and a carries the 200.
  expect(divided(1000, { a: 950, b: 50 })).toEqual({ a: 200, b: 0, gone: 800 });
  // Whoever pays for their own lines alone is not asked for what others share.
  const receipt = { a: 1000, b: 1000, gone: 1000 };
  expect(divided(3000, receipt, ['b', 'gone'])).toEqual({ a: 1000, b: 1200, gone: 800 });
  // With no sharer left who is still a member, the 200 falls to a and b alike.
  expect(divided(3000, receipt, ['gone'])).toEqual({ a: 1100, b: 1100, gone: 800 });
  // Also of nothing, where a voucher took it all.
  const lines = { expense_items: [row('Tea', 3, ['gone']), row('Voucher', -3, ['gone'])] };
  // Neither has a row among the shares: `away` is known from the weights alone and `gone` from the
  // owners of the lines. Both must still turn up, with 0.
  const named = { ...lines, split_weights: { a: 1, away: 1 } };
  expect([...keptShares(expense({ a: 500 }, named), members)]).toEqual([
    ['away', 0],
    ['gone', 0],
  ]);
});

test('who shared the rest shows in what their own lines cannot explain', () => {
  const steak = row('Steak', 6, ['a']);
  // Two of three units are taken, so a and b own 3.00 each and 3.00 is left over. With the steak,
  // a's own lines come to 9.00; half of the rest makes 10.50, and b gets to 4.50.
  const wine = row('Wine', 9, ['a', 'b'], { quantity: 3, owner_units: [1, 1] });
  // A third of the wine is nobody's.
  const stored = expense({ a: 1050, b: 450 }, { expense_items: [steak, wine] });
  expect(derivedSharedIds(stored)).toEqual(['a', 'b']);
  // The steak explains all of a's 600, so the 400 left is b's alone. In the case below nothing is
  // left to share, and whoever has a share is returned.
  expect(derivedSharedIds(expense({ a: 600, b: 400 }, { expense_items: [steak] }))).toEqual(['b']);
  expect(derivedSharedIds(expense({ a: 600 }, { expense_items: [steak] }))).toEqual(['a']);
});

// In the first case everybody owns 600 of tea and 10 cents remain. a is 6.67 cents off the mean of
// 3.33, more than rounding allows, so a alone shared. In the second, a's 600 less a steak of 1000
// leaves −400; a mean below zero proves nothing, so everybody counts.
test.each([
  // Lines that divide leave no odd cents, however many there are.
  ['a', { a: 610, b: 600, c: 600 }, members.flatMap((owner) => Array(6).fill(row('Tea', 1, [owner])))],
  // The steak was shared until somebody had left: they keep their part of it.
  ['a,b,c,gone', { a: 600, gone: 400 }, [row('Steak', 10, ['a'])]],
])('%s shared the rest of %j', (sharers, shares, expense_items) => {
  const stored = expense(shares as Record<string, number>, { split_mode: 'custom', expense_items });
  expect(splitPrefill(stored, members)?.byItemShared?.join()).toBe(sharers);
});

test('a saved receipt that nobody touched is saved as it was', () => {
  const rows = [
    row('Milk', 3.5, [], { quantity: 2, unit_price: 1.75 }),
    row('Steak', 24, ['a', 'b'], { quantity: 3, owner_units: [1, 2], source: 'edited' }),
    row('Cake', 5, [], { is_personal: true, source: 'manual' }),
  ];
  const lines = linesFromSaved(rows, 'a');
  const save = (edited = lines) => {
    const { items } = byItemSave({
      totalCents: 3250,
      lines: edited,
      participantIds: members,
      payerId: 'a',
    });
    // Pairs items with the lines that aren't deleted, by position, so `byItemSave` has to keep
    // their order.
    return withSavedIds(items, edited, rows);
  };
  const facts = ({ id, name, price, personal_user_ids, owner_units }: Partial<(typeof rows)[number]>) => [
    id,
    name,
    price,
    personal_user_ids ?? [],
    owner_units ?? null,
  ];
  // A line that named nobody belongs to the payer, and now says so.
  const stored = rows.map(facts);
  expect(save().map(facts)).toEqual([stored[0], stored[1], [rows[2]!.id, 'Cake', 5, ['a'], null]]);

  const [milk, steak, cake] = lines;
  // There are three saved rows, so a `uid` of 7 finds none and the line is saved without an id.
  const typed = { ...milk!, uid: 7, name: 'Tea', quantity: null, price: 4 };
  // With the steak deleted, the cake moves up to second place but must still find its own row,
  // through its `uid` of 2.
  const edited = [{ ...milk!, price: 4 }, { ...steak!, state: 'deleted' as const }, cake!, typed];
  expect(save(edited).map(facts)).toEqual([
    [rows[0]!.id, 'Milk', 4, [], null],
    [rows[2]!.id, 'Cake', 5, ['a'], null],
    [undefined, 'Tea', 4, [], null],
  ]);
  expect(linesKey(edited)).not.toBe(linesKey(lines));
  // The same owners with the same units, listed the other way round, are no change.
  const turned = { ...steak!, state: { assigned: ['b', 'a'], units: [2, 1] } };
  expect(linesKey([milk!, turned, cake!])).toBe(linesKey(lines));
});

// HOVI_HISTORIES=<count> tries more bills.
test('a logged receipt that is changed comes to the same as when it was changed before', () => {
  // The seed stands in both sides of each comparison below, so a failure names the bill to run
  // again.
  for (let seed = 1; seed <= Number(process.env.HOVI_HISTORIES ?? 400); seed += 1) {
    const dice = new Dice(seed);
    const everybody = ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'i'].slice(0, 2 + dice.below(8));
    const anybodys = (): LineState =>
      dice.chance(20) ? 'shared' : { assigned: dice.some(everybody).slice(0, 2) };
    const products = Array.from({ length: 2 + dice.below(3) }, () =>
      row('Thing', 10 + dice.below(2000) / 100),
    );
    const most = products.reduce((cents, { price }) => cents + Math.round(price * 100), 0) - 10;
    const voucher = dice.chance(40) ? [row('Voucher', -(1 + dice.below(dice.one([900, most]))) / 100)] : [];
    const typed = linesFromSaved([...products, ...voucher], 'a').map((line) => ({
      ...line,
      state: anybodys(),
    }));
    const sum = typed.reduce((cents, { price }) => cents + Math.round(price * 100), 0);
    const totalCents = sum + dice.one([0, dice.below(9), dice.below(2000)]);
    const { sharedCents, hasVouchers } = byItemPreview(totalCents, typed, everybody).summary!;
    // A voucher with owners, unlike one that everybody shares, may push a share below zero.
    const isGiven = typed.some(({ price, state }) => price < 0 && state !== 'shared');
    // Earlier bills don't name who shared. Their shares tell, unless it is a matter of cents, or a voucher leaves somebody
    // nothing to pay.
    const isNamed = dice.chance(70) || hasVouchers;
    // A random group is used only where it can be found again: it is saved by name, or the rest is
    // over 1000 cents and no voucher has owners. Otherwise everybody shares, which is what opening
    // the bill falls back on.
    const sharers = isNamed || (sharedCents > 1000 && !isGiven) ? dice.some(everybody) : everybody;
    const save = (lines: readonly ReceiptLine[], participantIds: readonly string[], more = 0) =>
      byItemSave({ totalCents: totalCents + more, lines, participantIds, payerId: 'a' });

    const { items, splits } = save(typed, sharers);
    const shares = [...splits.values()];
    expect({
      seed,
      // A voucher that is more than its owners have gives them money back.
      least: isGiven ? 0 : Math.min(0, ...shares),
      sum: shares.reduce((sum, cents) => sum + cents, 0),
    }).toEqual({
      seed,
      least: 0,
      sum: totalCents,
    });
    // Without `split_weights` the sharers have to be worked out from the shares when the bill is
    // opened.
    const stored = {
      ...expense({}, { split_mode: 'custom', amount: totalCents / 100 }),
      ...(isNamed && { split_weights: Object.fromEntries(sharers.map((id) => [id, 1])) }),
      expense_splits: shareRows(splits),
      expense_items: items,
    } as unknown as StoredExpense;
    const opened = linesFromSaved(stored.expense_items, 'a');
    // `new` joined after the bill was saved and must not be taken for somebody who shared it.
    const { byItemShared } = splitPrefill(stored, [...everybody, 'new'], ['new']);

    // Drawn once, so that the typed lines and the reopened ones get the very same change; `press`
    // finds the line by its place, which both lists have in common.
    const [changed, state] = [dice.below(products.length), anybodys()];
    const press = (lines: readonly ReceiptLine[]) =>
      lines.map((line, index) => (index === changed ? { ...line, state } : line));
    const more = dice.one([0, dice.below(1500)]);
    const before = save(press(typed), sharers, more).splits;
    const after = save(press(opened), byItemShared!, more).splits;
    // Somebody missing on one side counts as 0 there, so only a difference in money fails.
    expect({ seed, same: sameCents(after, before) }).toEqual({ seed, same: true });
  }
});

test('a bill by days keeps its period, and is divided anew by the days at home', () => {
  // No service period is set, so the month of the expense is used, here a February of 29 days.
  expect(editPeriod(expense({}))).toEqual({ start: '2024-02-01', end: '2024-02-29' });
  expect(editDaysSplit(100, { a: 0 }, 'form-1')).toBeNull();
  // 10 and 20 days divide 100 into 33.3 and 66.7. c was not home and can't receive an odd cent,
  // but keeps an entry of 0.
  expect([...editDaysSplit(100, { a: 10, b: 20, c: 0 }, 'form-1')!]).toEqual([
    ['a', 33],
    ['b', 67],
    ['c', 0],
  ]);
});
