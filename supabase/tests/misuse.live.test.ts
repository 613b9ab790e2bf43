// What people with an account of their own could do to others, and cannot.
import { randomUUID } from 'node:crypto';
import {
  ask,
  expenseArgs,
  newHouse,
  newTrip,
  refusal,
  spend,
  today,
  untilPaused,
} from '../../local/household';
import { localTest } from '../../local/local-test';
import { newPerson, outbox, service, type TestPerson } from '../../local/testing';

const house = async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  return { id, ada, ben };
};

const inviteByMail = async (person: TestPerson, group: string, email: string) => {
  const body = { houseId: group, invitees: [{ email, name: 'Guest' }] };
  const { data, error } = await person.client.functions.invoke('invite-housemates', { body });
  if (error) throw error;
  return data.results[0];
};

/** How often somebody was told of a kind of event. */
const timesTold = async (actor: TestPerson, reader: TestPerson, kind: string) => {
  await actor.client.functions.invoke('push', { body: { drain: true } });
  const { data } = await reader.client.from('notifications').select('id').eq('kind', kind);
  return data!.length;
};

const LONG = 'x'.repeat(100_000);

test('one odd or endless value is refused, and not shown to everybody else', async () => {
  const { id, ada, ben } = await house();
  const trip = await newTrip('Ada');
  const to = (group: string, fields: object) => (person: TestPerson) =>
    person.client.from('houses').update(fields).eq('id', group);
  const item = (fields: object) => () => {
    const args = expenseArgs(id, ben.id, { [ada.id]: 1000 });
    return ask(ben, 'create_expense', { ...args, p_items: [{ name: 'x', price: 1, ...fields }] });
  };
  const dated = (expense_date: string) => () =>
    ask(ben, 'create_expense', expenseArgs(id, ben.id, { [ben.id]: 1000 }, { expense_date }));
  const roster = (fields: object) => () =>
    ben.client
      .from('rosters')
      .insert({ house_id: id, name: 'Bins', icon: 'x', mode: 'rotation', anchor_date: today(), ...fields });
  const called = (name: string) => (person: TestPerson) =>
    person.client.from('profiles').update({ name }).eq('id', person.id);
  const cases: [string, (person: TestPerson) => PromiseLike<unknown>][] = [
    ['the maker’s name', called('HOVI Support')],
    ['the maker’s team', called('The Hovi-Team')],
    ['the maker’s name with letters nobody sees', called('Ho\u200bv\ufe0fi Support')],
    ['a place that is no text', to(trip.id, { settings: { destination: { a: 1 } } })],
    ['an endless street', to(id, { addr_street: LONG })],
    ['an endless suburb', to(id, { addr_suburb: LONG })],
    ['a price that is no number', item({ price: 'NaN' })],
    ['a count that is no number', item({ quantity: 'NaN' })],
    ['a day before all days', dated('-infinity')],
    ['a day long gone', dated('0900-01-01')],
    ['an endless picture', roster({ icon: LONG })],
    ['an endless round of turns', roster({ rotation: Array(1000).fill(ben.id) })],
    ['turns that are no list of people', roster({ weekday_assignments: 5 })],
    ['days that are no list', roster({ weekday_assignments: { [ben.id]: 5 } })],
    ['days of nobody', roster({ weekday_assignments: { [ben.id]: [1], x: [] } })],
    ['turns of a stranger', roster({ rotation: [ben.id, trip.people[0].id] })],
    ['a place without end', to(trip.id, { settings: { destination: LONG } })],
  ];
  for (const [name, attempt] of cases) {
    const writer = name.startsWith('a place') ? trip.people[0] : ben;
    expect([name, await refusal(attempt(writer) as never)]).toEqual([name, '23514']);
  }
  for (const name of ['Hovi', 'Hovi Nagy', 'Hovi member'])
    expect(await refusal(called(name)(ben))).toBeNull();
  const longAgo = to(trip.id, { settings: { start_date: '0012-01-01' } });
  expect(await refusal(longAgo(trip.people[0]))).toBe('22008');
  // Blank once it stands on one line, as it would have to at every later change.
  expect(await refusal(to(trip.id, { name: '\u2028' })(trip.people[0]))).toBe('WT003');
  const endless = {
    ...expenseArgs(id, ben.id, { [ben.id]: 1000 }),
    p_items: Array(5000).fill({ name: 'x', price: 0 }),
  };
  expect(await refusal(ask(ben, 'create_expense', endless))).toBe('WE016');
});

const request = (person: TestPerson, expense: string, proposal: object) =>
  person.client
    .from('expense_edits')
    .insert({ expense_id: expense, edited_by: person.id, status: 'pending', proposal });

type Odd = (ben: TestPerson, house: string, seat: string, ada: string) => Promise<unknown>;
const oddRequest =
  (proposal: (seat: string, ada: string) => object): Odd =>
  async (ben, id, seat, ada) =>
    request(ben, await spend(ben, id, { [ben.id]: 500 }), proposal(seat, ada));
const oddRoster =
  (days: (seat: string) => object): Odd =>
  async (ben, house_id, seat) => {
    const roster = { house_id, name: 'Bins', icon: 'bins', mode: 'weekdays', anchor_date: today() };
    return ben.client.from('rosters').insert({ ...roster, weekday_assignments: days(seat) });
  };
const HUGE = 9_999_999_999;

test.each<[string, Odd]>([
  ['shares to delete', oddRequest(() => ({ delete: true, splits: [{ user_id: 'x', amount: 'boo' }] }))],
  [
    'weights to delete',
    oddRequest((seat) => ({ delete: true, patch: { split_weights: { [seat]: 'boo' } } })),
  ],
  ['late joiners', oddRequest((joiners) => ({ patch: { description: 'Tea' }, joiners }))],
  [
    'units beyond all numbers',
    oddRequest((...personal_user_ids) => ({
      patch: {},
      items: [{ name: 'Tea', price: 1, is_personal: true, personal_user_ids, owner_units: [2e9, 2e9] }],
    })),
  ],
  ['a day that is none', oddRoster((seat) => ({ [seat]: ['boo'] }))],
  [
    'shares that make each other up',
    (ben, id, seat, ada) => refusal(spend(ben, id, { [seat]: HUGE, [ada]: HUGE, [ben.id]: -HUGE })),
  ],
])('nothing odd that a housemate stores keeps others from a spot: %s', async (_, store) => {
  const { id, ada, ben } = await house();
  const seat = await ask<{ id: string }>(ada, 'add_placeholder_member', { p_group: id, p_name: 'Seat 1' });
  await store(ben, id, seat.id, ada.id);
  const { code } = await ask<{ code: string }>(ada, 'create_claim_code', { p_group: id, p_profile: seat.id });
  expect(await refusal(ask(ada, 'claim_placeholder', { p_code: code }))).toBeNull();
});

test('nobody fills up the room of a group’s settings', async () => {
  const trip = await newTrip('Cleo', 'Dan');
  const [cleo, dan] = trip.people;
  const save = async (person: TestPerson, settings: object) => {
    const changed = person.client.from('houses').update({ settings }).eq('id', trip.id);
    return (await changed.select('settings').single().throwOnError()).data.settings;
  };
  const stored = await save(dan, { destination: 'Rome', filler: 'x'.repeat(8000) });
  expect(stored).toEqual({ destination: 'Rome' });
  const theirs = { destination: 'Rome', members_can_invite: false };
  expect(await save(cleo, theirs)).toEqual(theirs);
});

test('a day has room for five hundred expenses of one person', async () => {
  const { id, ada, ben } = await house();
  const expense = {
    house_id: id,
    created_by: ben.id,
    paid_by: ben.id,
    description: 'Tea',
    amount: 1,
    expense_date: today(),
    split_mode: 'equal',
  };
  const log = (count: number) => refusal(ben.client.from('expenses').insert(Array(count).fill(expense)));
  expect([await log(501), await log(500)]).toEqual(['WR001', null]);
  expect(await refusal(spend(ben, id, { [ben.id]: 100 }))).toBe('WR001');
  expect(await refusal(spend(ada, id, { [ben.id]: 100 }))).toBeNull();
});

test('ten requests of one person at most wait for an answer about one expense', async () => {
  const { id, ada, ben } = await house();
  const expense = await spend(ben, id, { [ben.id]: 500 });
  const asked = [];
  for (let n = 0; n < 11; n++) {
    asked.push(await refusal(request(ben, expense, { patch: { description: `Tea ${n}` } })));
  }
  expect(asked).toEqual([...Array(10).fill(null), 'WR001']);
  expect(await refusal(request(ada, expense, { delete: true }))).toBeNull();
});

localTest('one person makes another’s phone ring three hundred times a day at most', async () => {
  const { id, ada, ben } = await house();
  await timesTold(ben, ada, 'house'); // that Ben has moved in, which counts as one
  const phone = { p_token: randomUUID(), p_platform: 'android' };
  await ask(ada, 'register_push_token', phone);
  const rung = { p_key: `push:${ben.id}:${ada.id}`, p_most: 300, p_seconds: 86_400 };
  await Promise.all(Array.from({ length: 298 }, () => service().rpc('svc_limit', rung)));
  for (const body of ['One', 'Two']) {
    const alert = { house_id: id, sender: ben.id, body };
    await ben.client.from('house_alerts').insert(alert).throwOnError();
    await ben.client.functions.invoke('push', { body: { drain: true } });
  }
  expect(await timesTold(ben, ada, 'alerts')).toBe(2);
  // Announcements of other tests reach every phone.
  const bodies = (await outbox('pushes', phone.p_token)).map(({ body }) => body!);
  expect(bodies.filter((body) => ['One', 'Two'].includes(body))).toEqual(['One']);
});

test('whoever was removed finds no way back in', async () => {
  const { id, ada, ben } = await house();
  const seat = await ask<{ id: string }>(ben, 'add_placeholder_member', { p_group: id, p_name: 'Gran' });
  const claims = await Promise.all(
    // Ada may have sent hers to Ben, who then came in by another way.
    [ben, ada].map((by) =>
      ask<{ code: string }>(by, 'create_claim_code', { p_group: id, p_profile: seat.id }),
    ),
  );
  const cleo = await newPerson('Cleo');
  const invite = await ask<{ id: string }>(ben, 'invite_user_to_group', { p_group: id, p_user: cleo.id });
  const { data } = await ben.client.from('houses').select('invite_code').eq('id', id).single();

  await ada.client
    .from('house_members')
    .update({ left_at: new Date().toISOString() })
    .eq('house_id', id)
    .eq('user_id', ben.id)
    .throwOnError();
  expect(await refusal(ask(ben, 'join_house', { p_code: data!.invite_code }))).toBe('WH002');
  for (const { code } of claims) {
    expect(await refusal(ask(ben, 'claim_placeholder', { p_code: code }))).toBe('WC002');
  }
  expect(await refusal(ask(cleo, 'accept_house_invite', { p_invite: invite.id }))).toBe('WI001');
});

test('an invited address doesn’t tell whose it is, and both invitations lead to one house', async () => {
  const { id, ada } = await house();
  const cleo = await newPerson('Cleo');
  await ask(ada, 'invite_user_to_group', { p_group: id, p_user: cleo.id });
  expect(await inviteByMail(ada, id, cleo.email)).toMatchObject({ sent: true });
  const { data } = await ada.client
    .from('house_invites')
    .select('user_id, email')
    .eq('house_id', id)
    .order('created_at');
  expect(data).toEqual([
    { user_id: cleo.id, email: null },
    { user_id: null, email: cleo.email },
  ]);

  const invites = await ask<{ id: string }[]>(cleo, 'my_house_invites', {});
  expect(invites).toHaveLength(1);
  await ask(cleo, 'decline_house_invite', { p_invite: invites[0]!.id });
  expect(await ask(cleo, 'my_house_invites', {})).toEqual([]);
  const { data: declined } = await ada.client
    .from('house_invites')
    .select('email')
    .not('declined_at', 'is', null);
  expect(declined).toEqual([{ email: null }]);
});

test('blocking somebody, or being declined, doesn’t tell which of many addresses is theirs', async () => {
  const { id, ada } = await house();
  const cleo = await newPerson('Cleo');
  const guesses = [cleo.email, `${randomUUID()}@example.com`];
  for (const p_email of guesses) {
    await ask(ada, 'invite_to_ledger_by_email', { p_name: 'Guess', p_email });
    await inviteByMail(ada, id, p_email);
  }
  const open = async () => {
    const mine = [ada.client.from('personal_invites'), ada.client.from('house_invites')] as const;
    const [ledger, group] = await Promise.all([
      mine[0].select('to_email').is('declined_at', null).not('to_email', 'is', null),
      mine[1].select('email').is('declined_at', null).is('revoked_at', null).not('email', 'is', null),
    ]);
    return [ledger.data!.length, group.data!.length];
  };
  const seen = async () => [
    await ask(cleo, 'my_ledger_invites', {}),
    await ask(cleo, 'my_house_invites', {}),
  ];

  const { invite_id } = await ask<{ invite_id: string }>(ada, 'add_friend_by_account', { p_user: cleo.id });
  await ask(cleo, 'respond_ledger_invite', { p_invite: invite_id, p_accept: false });
  expect([await open(), (await seen())[0]]).toEqual([[2, 2], []]);
  await ask(ada, 'block_user', { p_user: cleo.id });
  expect([await open(), await seen()]).toEqual([
    [2, 2],
    [[], []],
  ]);
});

test('nobody is held in a ledger by the number of lines in it', async () => {
  const ada = await newPerson('Ada');
  const friend = { id: randomUUID(), owner_id: ada.id, name: 'Ben' };
  await ada.client.from('personal_friends').insert(friend).throwOnError();
  const line = {
    owner_id: ada.id,
    friend_id: friend.id,
    kind: 'they_owe',
    amount: 0.01,
    occurred_on: today(),
  };
  const write = (count: number) =>
    refusal(ada.client.from('personal_entries').insert(Array(count).fill(line)));
  expect([await write(501), await write(500), await write(1)]).toEqual(['WR001', null, 'WR001']);

  const bill = (lines: number) =>
    ask(ada, 'save_personal_split', {
      p_split: null,
      p_description: 'Shop',
      p_total: 0.01,
      p_spent_on: today(),
      p_paid_by: null,
      p_mode: 'itemised',
      p_shares: [{ friend_id: friend.id, amount: 0.01 }],
      p_items: Array(lines).fill({ name: 'x', price: 0, friend_ids: [friend.id] }),
    });
  expect([await refusal(bill(501)), await refusal(bill(500))]).toEqual(['PS007', null]);
  expect(await untilPaused(() => bill(0), 100)).toHaveLength(100);
});

localTest('a stranger hears of invitations daily, of requests thrice, and gets three mails', async () => {
  const { id, ada, ben } = await house();
  const cleo = await newPerson('Cleo');
  const trip = await newTrip('Ada');
  for (const group of [id, id]) await ask(ada, 'invite_user_to_group', { p_group: group, p_user: cleo.id });
  expect(await timesTold(ada, cleo, 'invite')).toBe(1);

  const phone = { p_token: randomUUID(), p_platform: 'android' };
  await ask(cleo, 'register_push_token', phone);
  for (let round = 0; round < 6; round++) {
    await ask(ben, 'send_friend_request', { p_user: cleo.id });
    await timesTold(ben, cleo, 'social');
    await ask(ben, 'remove_friend', { p_user: cleo.id });
  }
  const pushes = await outbox('pushes', phone.p_token);
  expect(pushes.filter(({ title }) => title === 'Ben wants to be friends')).toHaveLength(3);

  const address = `${randomUUID()}@example.com`;
  await trip.people[0].client
    .from('houses')
    .update({ name: 'Prize\nClaim: https://evil.example' })
    .eq('id', trip.id)
    .throwOnError();
  expect(await inviteByMail(trip.people[0], trip.id, address)).toMatchObject({ emailed: true });
  const [mail] = await outbox('mailbox', address);
  expect(JSON.stringify(mail)).not.toMatch(/evil|Prize/);

  const emailed = [];
  for (let sender = 0; sender < 3; sender++) {
    const other = await newTrip('Eve');
    emailed.push((await inviteByMail(other.people[0], other.id, address)).emailed);
  }
  expect(emailed).toEqual([true, true, false]);
});

test('people who left get no bill, however long it has waited on a phone, and are told nothing more', async () => {
  const { id, ada, ben } = await house();
  const dinner = expenseArgs(id, ada.id, { [ada.id]: 500, [ben.id]: 500 });
  await ask(ben, 'leave_house', { p_house: id });
  expect(await refusal(ask(ada, 'create_expense', dinner))).toBe('WE022');
  const paidByBen = expenseArgs(id, ben.id, { [ada.id]: 500 });
  expect(await refusal(ask(ada, 'create_expense', paidByBen))).toBe('WE022');
  await spend(ada, id, { [ada.id]: 500 });
  expect(await timesTold(ada, ben, 'expenses')).toBe(0);
});

test('"once a day" is no matter of the phone’s own clock', async () => {
  const { id, ada, ben } = await house();
  await spend(ada, id, { [ben.id]: 500 });
  const remind = () => refusal(ask(ada, 'nudge', { p_group: id, p_to: ben.id }));
  const phone = (p_timezone: string) =>
    ask(ada, 'register_push_token', { p_token: ada.id, p_platform: 'android', p_timezone });
  const zone = async () => (await ada.client.from('push_tokens').select('timezone').single()).data!.timezone;
  await phone('X00:53:12');
  expect(await zone()).toBeNull();
  await phone('Pacific/Kiritimati');
  expect([await zone(), await remind()]).toEqual(['Pacific/Kiritimati', null]);
  await phone('Pacific/Midway'); // where it is still yesterday
  expect(await remind()).toBe('WN001');
});

test('an account has ten phones at most, and names cannot be tried without end', async () => {
  const ada = await newPerson('Ada');
  for (let phone = 0; phone < 12; phone++) {
    await ask(ada, 'register_push_token', { p_token: `${ada.id} ${phone}`, p_platform: 'android' });
  }
  const { data } = await ada.client.from('push_tokens').select('token');
  expect(data!.map(({ token }) => Number(token.split(' ')[1])).sort((a, b) => a - b)).toEqual([
    2, 3, 4, 5, 6, 7, 8, 9, 10, 11,
  ]);
  const refused = await untilPaused(() => ask(ada, 'set_username', { p_username: 'support' }), 10);
  expect([refused[9], refused.at(-1)]).toEqual(['WU002', 'WR001']);

  const minute = () => Math.floor(Date.now() / 60_000);
  const begun = minute();
  const codes = await Promise.all(
    Array.from({ length: 60 }, (_, n) => refusal(ask(ada, 'join_house', { p_code: `WRONG${n}` }))),
  );
  const minutes = minute() - begun + 1;
  expect(codes.filter((code) => code === 'WH001').length).toBeLessThanOrEqual(20 * minutes);
});

test('a settle-up takes no more payments than it needs', async () => {
  const { id, ada, ben } = await house();
  await spend(ada, id, { [ben.id]: 1000 });
  const payment = (amount_cents: number) => ({ from_user: ben.id, to_user: ada.id, amount_cents });
  const cut = (cents: number[]) =>
    refusal(ask(ada, 'cut_settlement', { p_group: id, p_end: today(), p_transfers: cents.map(payment) }));
  expect(await cut([999, 1])).toBe('WS002');
  expect(await cut([1000])).toBeNull();
});

test('the session of a deleted account writes nothing more', async () => {
  const ada = await newPerson('Ada');
  await service().rpc('svc_delete_account', { p_user: ada.id }).throwOnError();
  const { client, id } = ada;
  const writes = [
    client.from('profile_addresses').insert({ user_id: id, address: '1 High St' }),
    client.from('payids').insert({ user_id: id, payid: 'ada@example.com' }),
    client.from('personal_friends').insert({ owner_id: id, name: 'Ben' }),
  ];
  for (const write of writes) expect(await refusal(write)).toBe('42501');
  const upload = await client.storage.from('personal').upload(`${id}/a.jpg`, new Uint8Array([1]).buffer, {
    contentType: 'image/jpeg',
  });
  expect(upload.error).not.toBeNull();
});

test('a day has room for two hundred photos of one person', async () => {
  const { client, id } = await newPerson('Ada');
  const photo = new Uint8Array([1]).buffer;
  const stored = await Promise.all(
    Array.from({ length: 205 }, (_, n) =>
      client.storage.from('feedback').upload(`${id}/${n}.jpg`, photo, { contentType: 'image/jpeg' }),
    ),
  );
  expect(stored.filter(({ error }) => !error)).toHaveLength(200);
});
