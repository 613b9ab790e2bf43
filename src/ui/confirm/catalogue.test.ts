/*
 * Checks how question ids and contexts turn into finished texts, and which typed words count as a
 * confirmation. The first table compares only the fields that a row names, so a row can pin down
 * one sentence without repeating the whole question. The other tests cover the card, which depends
 * on the question as well as the context, and the comparison of typed text with its key.
 */
import { type ConfirmId, resolveConfirm, typedMatches } from './catalogue';
import type { ConfirmContext } from './entry';

/**
 * Written out and not imported, so a change of wording in the questions fails these rows until
 * both agree. It has no space at its end; the rows put one before the money sentences.
 */
const LEAVING =
  'You’ll lose access to every expense, receipt and balance in this house. You can only be in one house at a time, and you’ll need a new invite to come back.';
const SETTLE_AGAIN = 'Settle again to work out who pays whom.';

// Each row is an id, a context and the expected part of the result. The house.leave rows go
// through the branches for money: a blank amount adds nothing to the base text, while owed beside
// an amount joins both sums in one sentence.
test.each<[ConfirmId, ConfirmContext, object]>([
  ['comment.delete', {}, { title: undefined, body: undefined, dismiss: 'Cancel', toast: 'Comment deleted' }],
  ['expense.deleteMany', { count: 3 }, { title: 'Delete 3 expenses?', toast: '3 expenses deleted' }],
  ['expense.deleteMany', { count: 1 }, { toast: '1 expense deleted' }],
  ['shopping.clearChecked', { count: 1 }, { toast: '1 ticked item cleared' }],
  ['shopping.delete', {}, { toast: '“Item” deleted' }],
  ['settlement.reopen', {}, { body: `Its expenses can be changed again. ${SETTLE_AGAIN}` }],
  [
    'settlement.reopen',
    { count: 1 },
    { body: `1 payment already marked paid still counts. ${SETTLE_AGAIN}` },
  ],
  ['invite.decline', {}, { body: undefined }],
  ['expense.delete', { groupType: 'trip' }, { body: expect.stringMatching(/in this trip\.$/) }],
  [
    'house.leave',
    { groupName: 'The Mill', amount: '$12.00', flag: true },
    {
      title: 'Leave The Mill?',
      body: `${LEAVING} You still owe $12.00, and leaving won’t settle it.`,
      typedKey: 'The Mill',
    },
  ],
  ['house.leave', { amount: '' }, { body: LEAVING, typedKey: '' }],
  [
    'house.leave',
    { toCome: '$40.00', inLedger: true },
    { body: `${LEAVING} $40.00 is still to come from settle-ups: you’ll find it in your ledger.` },
  ],
  [
    'house.leaveToJoin',
    { detail: 'No. 9', amount: '$5.00' },
    {
      body: `Joining No. 9 moves you out. ${LEAVING} You’re still owed $5.00, and leaving won’t settle it.`,
    },
  ],
  [
    'house.leaveToJoin',
    { detail: 'No. 9', amount: '$30.00', flag: true, owed: '$5.00' },
    {
      body: `Joining No. 9 moves you out. ${LEAVING} You still owe $30.00, you’re still owed $5.00, and leaving won’t settle either.`,
    },
  ],
  [
    'house.leave',
    { amount: '$9.00', flag: true, inLedger: true },
    { body: `${LEAVING} You still owe $9.00: you’ll find it in your ledger.` },
  ],
  [
    'house.leave',
    { amount: '$9.00', inLedger: true, later: 'all' },
    {
      body: `${LEAVING} You’re still owed $9.00: you’ll find it in your ledger after the next settle-up.`,
    },
  ],
  [
    'house.leave',
    { amount: '$9.00', flag: true, owed: '$5.00', inLedger: true, later: 'part' },
    {
      body: `${LEAVING} You still owe $9.00 and you’re still owed $5.00: you’ll find it in your ledger, some of it after the next settle-up.`,
    },
  ],
  [
    'account.delete',
    { groupName: 'The Mill', count: 2 },
    { body: expect.stringContaining('stay in The Mill’s and your trips’ records') },
  ],
  ['account.delete', {}, { body: expect.stringContaining('stay in their group’s records') }],
])('%s with %j', (id, context, texts) => {
  // A field given as undefined in a row must really be undefined, while a field that the row
  // leaves out isn't looked at.
  expect(resolveConfirm(id, context)).toMatchObject(texts);
});

test('a card shows only with the questions that have room for one', () => {
  const card = { kind: 'photo', uri: 'photo.jpg', label: 'Receipt' } as const;
  expect(resolveConfirm('photo.remove', { card }).card).toBe(card);
  // This question doesn't set card, so the one in the context is dropped.
  expect(resolveConfirm('changes.discard', { card }).card).toBeUndefined();
});

// NFKC makes composed and decomposed accents equal, and the variation selector behind the heart is
// removed, so that row matches; “cafe” fails because accents are kept. A key that is blank once
// trimmed matches nothing, not even the same blank text.
test.each([
  ['delete', 'DELETE', true],
  ['  Delete ', 'DELETE', true],
  ['the  old\tmill', 'The Old  Mill', true],
  ['cafe', 'Café', false],
  ["Sam's", 'Sam’s', true],
  ['Flat 3 - Newtown', 'Flat 3 – Newtown', true],
  ['Café \u2764', 'Cafe\u0301 \u2764\uFE0F', true],
  ['', '', false],
  [' ', '  ', false],
  ['', undefined, false],
])('typing %p confirms %p: %p', (text, key, matches) => {
  expect(typedMatches(text, key)).toBe(matches);
});
