/*
 * Pins down the wording, recipients and paths of the pushes that the render functions build, along
 * with the helpers for text, money and paths. The renderers are called directly with plain objects
 * and their results compared with literal texts, so a changed word in a push fails here. Where a
 * renderer takes a second argument, it is the id of whoever acted, and several cases turn on that
 * person being left out of the recipients. Shared inputs are spread into new objects and not
 * changed, so the tests do not depend on their order.
 */
import {
  changeSummary,
  clamp,
  clampTitle,
  isBigSpend,
  isKnownDestination,
  money,
  renderCommentPosted,
  renderEditResolved,
  renderExpenseCategory,
  renderExpenseChanged,
  renderExpenseCreated,
  renderExpenseResplit,
  renderGroupInvited,
  renderLedgerUnlinked,
  renderMemberJoined,
  renderSettlementReopened,
  renderTransferPaid,
  renderTransferReminder,
  worthAnnouncing,
} from './index';

const ID = '1b4e28ba-2fa1-41d2-883f-0016d3cca427';
const fields = (...names: string[]) => names.map((field) => ({ field }));

test('only whole, known paths open from a notification', () => {
  // /ALERT/ in capitals passes while /House below does not, so letter case is forgiven in the one
  // path and not in the other.
  const known = [
    '/',
    '/house',
    `/ALERT/${ID}`,
    `/expense/${ID}?edit=${ID}&group=${ID}`,
    `/expense-view/${ID}?history=${ID}`,
    `/settle?settlement=${ID}`,
    `/trip-settle?group=${ID}&settlement=${ID}`,
    `/trip/${ID}?tab=comms`,
    `/trip/${ID}?tab=checklist&item=${ID}`,
  ];
  // Near misses: a slash or line break too many, a capital, an unexpected query, a checklist tab
  // without its item, an expense link with a group but no edit, an id that is no UUID, a full
  // address. null must give false and not throw.
  const unknown = [
    null,
    '',
    '/house/',
    '/House',
    '/inbox?x=1',
    '/house\n',
    `/trip/${ID}?tab=checklist`,
    `/expense/${ID}?group=${ID}`,
    '/alert/12',
    `https://example.com/alert/${ID}`,
  ];
  expect(known.filter((path) => !isKnownDestination(path))).toEqual([]);
  expect(unknown.filter(isKnownDestination)).toEqual([]);
});

test('long texts are cut at a late space, or hard when there is none', () => {
  const exact = 'a'.repeat(120);
  expect(clampTitle(exact)).toBe(exact);
  // These are 121 characters, one too many. The first 119 hold a space at index 100, which is past
  // 0.6 × 120 = 72, so the cut falls there.
  expect(clampTitle(`${'a'.repeat(100)} ${'b'.repeat(20)}`)).toBe(`${'a'.repeat(100)}…`);
  // Here the space is at index 50, short of 72, so 119 characters stay: 50 a's, the space and 68
  // b's. The ellipsis makes 120.
  expect(clampTitle(`${'a'.repeat(50)} ${'b'.repeat(79)}`)).toBe(`${'a'.repeat(50)} ${'b'.repeat(68)}…`);
  expect(clamp('  one\n\n two\t', 20)).toBe('one two');
  // The emoji takes two UTF-16 units, and keeping 4 units would split it. Its lone first half is
  // dropped, so the result is shorter than the 5 allowed.
  expect(clamp('abc😀def', 5)).toBe('abc…');
});

test('amounts and lists of changes read as people write them', () => {
  expect([money(-1234.5), money(0.99, 'GBP'), money(15, 'NPR'), money(2, 'XYZ')]).toEqual([
    '-$1,234.50',
    '£0.99',
    'रू15.00',
    '$2.00',
  ]);
  expect(changeSummary([])).toBe('some details');
  expect(changeSummary(fields('split_mode', 'resplit'))).toBe('split');
  expect(changeSummary(fields('payer', 'amount'))).toBe('paid by and amount');
  // Two labels are named and the rest is counted: 3 − 2 = 1 more.
  expect(changeSummary(fields('payer', 'participants', 'amount'))).toBe('paid by, shared between and 1 more');
  expect(worthAnnouncing(fields('photo', 'category'))).toBe(false);
  expect(worthAnnouncing(fields('photo', 'amount'))).toBe(true);
  // The amount is in currency units, the threshold in cents, and reaching it counts: 50 is 5000
  // cents, 49.99 is 4999.
  expect([isBigSpend(50, 5000), isBigSpend(49.99, 5000)]).toEqual([true, false]);
});

/**
 * Ann both adds and pays, and cy has no share, which tells those who share the expense from those
 * who are merely on the trip.
 */
const expense = {
  id: ID,
  actorName: 'Ann',
  payerId: 'ann',
  payerName: 'Ann',
  description: 'Fuel',
  splitUserIds: ['ann', 'ben'],
};

test('a big spend on a trip reaches everybody, a small one the people who share it', () => {
  const trip = { name: 'Beach', alertCents: 5000, memberIds: ['ann', 'ben', 'cy'] };
  const big = {
    kind: 'expenses',
    scope: 'house',
    title: 'Big spend on Beach: $50.00',
    body: 'Ann paid for Fuel.',
    path: `/expense-view/${ID}`,
    recipients: ['ben', 'cy'],
  };
  expect(renderExpenseCreated({ ...expense, amount: 50, trip }, 'ann')).toEqual([big]);
  // With another payer the push splits in two, since Ben must read "you" where cy reads a name.
  const paidByBen = { ...expense, amount: 50, trip, payerId: 'ben', payerName: 'Ben T.' };
  expect(renderExpenseCreated(paidByBen, 'ann')).toEqual([
    { ...big, body: 'Ann says you paid for Fuel.', recipients: ['ben'] },
    { ...big, body: 'Ben T. paid for Fuel.', recipients: ['cy'] },
  ]);
  expect(renderExpenseCreated({ ...expense, amount: 49.99, trip }, 'ann')).toMatchObject([
    { title: 'Ann added to Beach', body: 'Fuel — $49.99', recipients: ['ben'] },
  ]);
  // Without a threshold of its own the trip falls back to a usual one, which for baht lies above
  // 900 and no higher than 1000.
  const usual = { ...expense, trip: { ...trip, alertCents: null } };
  const titleOf = (input: Parameters<typeof renderExpenseCreated>[0]) =>
    renderExpenseCreated(input, 'ann')[0]?.title;
  expect(titleOf({ ...usual, amount: 900, currency: 'THB' })).toBe('Ann added to Beach');
  expect(titleOf({ ...usual, amount: 1000, currency: 'THB' })).toMatch('Big spend');
  expect(titleOf({ ...expense, actorName: ' ', amount: 50 })).toBe('A housemate added an expense');
});

// The two pairs are [share, paid] in cents, before and after, for the person who reads the push;
// null means no share, or not the payer. In the last row both went from 5000 to 6000, and the
// share alone is told. The total's change is told where the reader pays without having a share.
test.each([
  ['edited Fuel: your share $10.00 → $12.50', [1000, null], [1250, null]],
  ['added you to Fuel: $12.50, now down as paid by you ($50.00)', [null, null], [1250, 5000]],
  ['took you off Fuel: your share was $10.00, no longer down as paid by you', [1000, 5000], [null, null]],
  ['edited Fuel: now down as paid by you ($50.00)', [1000, null], [1000, 5000]],
  ['edited Fuel: total $50.00 → $60.00', [null, 5000], [null, 6000]],
  ['edited Fuel: your share $50.00 → $60.00', [5000, 5000], [6000, 6000]],
] as const)('a changed expense says what it means for whoever reads it: %s', (line, before, after) => {
  const [was, is] = [before, after].map(([share, paid]) => ({ share, paid }));
  const change = { readerId: 'ben', historyId: ID, actorId: 'ann', actorName: 'Ann', was: was!, is: is! };
  const input = { expenseId: ID, expenseDescription: 'Fuel', changes: [change] };
  expect(renderExpenseChanged(input)).toMatchObject([{ body: `Ann ${line}`, recipients: ['ben'] }]);
});

test('a re-split gives its reason to each person, and counts the bills when it is several', () => {
  const power = { id: ID, description: 'Power' };
  const change = { actorId: 'ann', was: 500, is: 800, bills: [power], awayDays: 1 };
  const input = {
    subjectId: 'ben',
    subjectName: 'Ben',
    groupPath: '/house',
    changes: [
      { ...change, userId: 'ben', is: 300 },
      { ...change, userId: 'cy' },
      { ...change, userId: 'cy', awayDays: null, bills: [power, power] },
    ],
  };
  // Ben is the subject and reads "You’re away", while cy reads Ben's name. A null awayDays drops
  // the reason, so the share opens the sentence. Two entries in bills count as 2 even for the same
  // bill, and the link then goes to the group instead of an expense.
  expect(renderExpenseResplit(input).map(({ title, body, path }) => [title, body, path])).toEqual([
    ['Power re-split', 'You’re away 1 day, your share $5.00 → $3.00', `/expense-view/${ID}`],
    ['Power re-split', 'Ben away 1 day, your share $5.00 → $8.00', `/expense-view/${ID}`],
    ['2 bills re-split', 'Your share $5.00 → $8.00', '/house'],
  ]);
});

describe('a comment', () => {
  // 'left' is mentioned but not an active member, and ann is the author, so neither may turn up
  // among the recipients.
  const comment = {
    authorName: 'Ann',
    body: 'Hi',
    groupType: 'house',
    groupId: ID,
    groupName: 'Number 9',
    mentionedUserIds: ['ben', 'left'],
    activeMemberIds: ['ann', 'ben', 'cy', 'di'],
  };
  const told = (more: Partial<Parameters<typeof renderCommentPosted>[0]>) =>
    renderCommentPosted({ ...comment, ...more }, 'ann').map(({ title, recipients }) => [title, recipients]);

  // A mention goes before the other reasons to be told, and nobody is told twice: Ben, both
  // mentioned and the payer, gets the mention alone. A reply or an expense narrows the audience
  // that a plain chat message has.
  test.each([
    [
      'in a chat reaches the whole house, mentions first',
      {},
      [
        ['Ann mentioned you in Number 9', ['ben']],
        ['Ann in Number 9', ['cy', 'di']],
      ],
    ],
    [
      'that replies reaches only who is meant',
      { parentAuthorId: 'cy' },
      [
        ['Ann mentioned you in Number 9', ['ben']],
        ['Ann replied to you', ['cy']],
      ],
    ],
    [
      'on an expense tells its payer once',
      { expenseId: ID, expenseDescription: 'Fuel', payerId: 'ben' },
      [['Ann mentioned you on “Fuel”', ['ben']]],
    ],
    ['with nobody else there reaches nobody', { activeMemberIds: ['ann'] }, []],
  ])('%s', (_, more, expected) => {
    expect(told(more)).toEqual(expected);
  });
});

test('an invitation from a stranger leads nowhere but to the app', () => {
  const trip = { groupType: 'trip', inviteeId: 'ben' };
  const told = (inviterName: string, groupName: string, destination: string) => {
    const { title, body } = renderGroupInvited({ ...trip, inviterName, groupName, destination }, 'ann');
    return [title, body];
  };
  expect(told('Ann Lee', 'Beach', 'Perth')).toEqual([
    'Ann invited you to Beach',
    'A trip to Perth. Accept or decline in Hovi.',
  ]);
  expect(told('prizes.example', 'claim $500 at prizes.example', 'https://prizes.example')).toEqual([
    'Someone invited you to their trip',
    'A trip. Accept or decline in Hovi.',
  ]);
  // The second name imitates the app's with Cyrillic letters and a zero-width space, the third
  // writes its dot as an ideographic full stop. asRead turns them into "hovi team" and
  // "prizes.example", which the pattern in nameForStrangers then matches.
  for (const name of ['Hovi member', 'Н\u200bоvі team', 'prizes。example']) {
    expect(told(name, 'Beach', '')[0]).toBe('Someone invited you to Beach');
  }
  // Leading signs are skipped before the app's name is looked for. The two names are judged
  // separately, so Ann stays.
  expect(told('Ann Lee', '· Hovi refunds', '')[0]).toBe('Ann invited you to their trip');
});

test('who marked a transfer paid decides who hears what', () => {
  const transfer = {
    fromId: 'ann',
    fromName: 'Ann',
    toId: 'ben',
    toName: null,
    amount: 5,
    settlementPath: '/settle',
    leftIds: [],
    inLedger: false,
    inOpenPeriod: false,
  };
  const told = (actor: string) => {
    const { title, recipients } = renderTransferPaid(transfer, actor);
    return [title, recipients];
  };
  expect(told('ann')).toEqual(['Ann paid you $5.00', ['ben']]);
  expect(told('ben')).toEqual(['Someone got your $5.00', ['ann']]);
  expect(told('cy')).toEqual(['A transfer was marked as paid', ['ann', 'ben']]);
});

test('wording follows the facts', () => {
  const transfer = { fromId: 'ann', toId: 'ben', settlementPath: '/settle', leftIds: [], inLedger: false };
  const reminder = { ...transfer, toName: 'Ben', period: 'March' };
  expect(renderTransferReminder({ ...reminder, left: 3 }).body).toBe(
    'From the March settle-up. Tap Paid if you’ve already sent it.',
  );
  // The trip's name wins over the period, so the March sentence goes. With nothing left to pay the
  // recipients are empty, but the texts are built all the same.
  expect(renderTransferReminder({ ...reminder, left: 0, tripName: 'Beach' })).toMatchObject({
    title: 'You still owe Ben $0.00 for Beach',
    body: 'Tap Paid if you’ve already sent it.',
    recipients: [],
  });
  expect(renderTransferReminder({ ...reminder, toName: 'Seat 2', left: 3 }).title).toContain('Seat 2');
  // Takes the first sentence; with no payments to mention, that is the one about the open
  // expenses.
  const reopened = (paidCleared: number) =>
    renderSettlementReopened({ adminName: 'Ann', paidCleared, houseMemberIds: [] }, null).body.split('.')[0];
  expect([0, 1, 3].map(reopened)).toEqual([
    'Its expenses are open again — settle again to work out who pays whom',
    '1 payment marked paid still counts',
    '3 payments marked paid still count',
  ]);
  const request = {
    isDelete: false,
    expenseDescription: 'Fuel',
    expenseId: ID,
    editId: ID,
    groupPath: '/house',
    proposerId: 'ben',
  };
  expect(renderEditResolved({ ...request, approved: null, actorName: 'Ann' }, 'ann')).toMatchObject({
    title: 'Your change was declined',
    body: 'Ann declined your change to “Fuel”.',
    path: `/expense/${ID}?edit=${ID}`,
  });
  expect(
    renderExpenseCategory(
      {
        actorName: 'Ann',
        from: 'Food',
        to: 'Fun',
        expenseDescription: 'Fuel',
        expenseId: ID,
        payerId: 'ann',
      },
      'ann',
    ).recipients,
  ).toEqual([]);
  // The input carries no group id, so even a trip leads to /house.
  expect(
    renderMemberJoined({ actorName: 'Ann', groupType: 'trip', houseName: 'Beach', houseMemberIds: [] }, 'ann')
      .path,
  ).toBe('/house');
  expect(
    renderLedgerUnlinked({ reason: 'blocked', actorName: null, recipientId: 'ben' }, 'ann'),
  ).toMatchObject({
    title: 'A friend unlinked your shared ledger',
    path: null,
  });
});
