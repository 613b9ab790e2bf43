import { randomUUID } from 'node:crypto';
import {
  ask,
  balances,
  newHouse,
  refusal,
  settledHouse,
  spend,
  today,
  travelTogether,
} from '../../local/household';
import { newPerson, service, stranger, type TestPerson } from '../../local/testing';

const username = () => `u${randomUUID().replaceAll('-', '').slice(0, 12)}`;

const befriend = async (one: TestPerson, other: TestPerson) => {
  await ask(one, 'send_friend_request', { p_user: other.id });
  await ask(other, 'send_friend_request', { p_user: one.id });
};

const friendships = async (person: TestPerson) =>
  (await person.client.from('friendships').select('status, requester_id')).data;

test('a username is chosen once, found by its beginning, and free for nobody else', async () => {
  const ada = await newPerson('Ada');
  const ben = await newPerson('Ben');
  const name = username();
  const choose = (person: TestPerson, wanted: string) =>
    refusal(ask(person, 'set_username', { p_username: wanted }));

  expect(await choose(ada, username())).toBeNull();
  expect(await ask(ada, 'set_username', { p_username: ` ${name.toUpperCase()} ` })).toBe(name);
  expect(await choose(ada, name)).toBeNull();
  await service().from('profiles').update({ created_at: '2026-01-01' }).eq('id', ada.id).throwOnError();
  expect(await choose(ada, username())).toBe('WU004');
  expect(await choose(ben, name)).toBe('WU003');
  for (const reserved of ['support', 'hovi_desk']) expect(await choose(ben, reserved)).toBe('WU002');
  expect(await choose(ben, 'a b')).toBe('WU001');
  expect(
    await Promise.all(
      [name, 'support', 'a-b', username()].map((p_username) => ask(ben, 'check_username', { p_username })),
    ),
  ).toEqual(['taken', 'reserved', 'invalid', 'ok']);

  const search = (p_prefix: string) => ask<{ id: string }[]>(ben, 'search_profiles', { p_prefix });
  expect((await search(`@${name.slice(0, 10)}`)).map(({ id }) => id)).toEqual([ada.id]);
  expect(await search('%%%')).toEqual([]);
  expect(await search('___')).toEqual([]);
});

test('two who ask each other are friends, whoever asks first', async () => {
  const [ada, ben, cleo] = [await newPerson('Ada'), await newPerson('Ben'), await newPerson('Cleo')];
  const names = async (person: TestPerson) =>
    (await person.client.from('profiles').select('name').order('name')).data?.map(({ name }) => name);

  const request = await ask<{ id: string }>(ada, 'send_friend_request', { p_user: ben.id });
  expect(await refusal(ask(ada, 'send_friend_request', { p_user: ben.id }))).toBe('WF105');
  expect(await refusal(ask(ada, 'send_friend_request', { p_user: ada.id }))).toBe('WF102');
  expect(
    await refusal(ask(cleo, 'respond_friend_request', { p_friendship: request.id, p_accept: true })),
  ).toBe('WF106');
  expect(await names(ben)).toEqual(['Ben']);
  expect(await ask(ben, 'friend_request_cards', { p_ids: [ada.id, cleo.id] })).toMatchObject([
    { name: 'Ada' },
  ]);

  expect(await ask(ben, 'send_friend_request', { p_user: ada.id })).toMatchObject({
    id: request.id,
    status: 'accepted',
  });
  expect(await refusal(ask(ada, 'send_friend_request', { p_user: ben.id }))).toBe('WF104');
  expect(await names(ben)).toEqual(['Ada', 'Ben']);

  // A request is taken back, but not the friendship that has come of it meanwhile.
  const takeBack = (p_user: string) => refusal(ask(ada, 'remove_friend', { p_user, p_request: true }));
  expect([await takeBack(ben.id), (await friendships(ben))?.length]).toEqual(['WF104', 1]);
  await ask(ada, 'send_friend_request', { p_user: cleo.id });
  expect([await takeBack(cleo.id), await friendships(cleo)]).toEqual([null, []]);

  // At the same moment: one request, and the other side's answer to it.
  await Promise.all([
    ask(ada, 'send_friend_request', { p_user: cleo.id }),
    ask(cleo, 'send_friend_request', { p_user: ada.id }),
  ]);
  expect(await friendships(cleo)).toMatchObject([{ status: 'accepted' }]);
});

test('a block takes everything between two people away and shows only to its maker', async () => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  await befriend(ada, ben);
  const { people, id: house } = await newHouse('Cleo');
  await ask(people[0], 'invite_user_to_group', { p_group: house, p_user: ada.id });
  await ask(ben, 'create_trip', {
    p_name: 'Beach',
    p_currency: 'AUD',
    p_start_date: null,
    p_end_date: null,
    p_destination: null,
    p_cover: null,
  }).then((trip) =>
    ask(ben, 'invite_user_to_group', { p_group: (trip as { id: string }).id, p_user: ada.id }),
  );

  await ask(ada, 'block_user', { p_user: ben.id });
  await ask(ada, 'block_user', { p_user: ben.id });
  expect(await friendships(ada)).toEqual([{ status: 'blocked', requester_id: ada.id }]);
  expect(await friendships(ben)).toEqual([]);
  expect(await ask(ada, 'my_house_invites', {})).toMatchObject([{ house_id: house }]);
  expect(await ask(ben, 'public_profile', { p_id: ada.id })).toBeNull();
  expect(await refusal(ask(ben, 'send_friend_request', { p_user: ada.id }))).toBe('WF101');
  expect(await refusal(ask(ada, 'send_friend_request', { p_user: ben.id }))).toBe('WF103');

  await ask(ada, 'unblock_user', { p_user: ben.id });
  expect(await refusal(ask(ben, 'send_friend_request', { p_user: ada.id }))).toBeNull();
});

test('whoever has been left and blocked sees no more where somebody lives, nor that it was a block', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await ask(ben, 'link_housemate', { p_user: ada.id });
  const move = (city: string) => ada.client.from('profiles').update({ city }).eq('id', ada.id).throwOnError();
  const city = async () =>
    (await ask<{ city: string }[]>(ben, 'ledger_profiles', { p_ids: [ada.id] }))[0]?.city;
  await move('Perth');
  expect(await city()).toBe('Perth');

  await ask(ada, 'leave_house', { p_house: id });
  await ask(ada, 'block_user', { p_user: ben.id });
  await move('Hobart');
  expect(await city()).toBeNull();
  for (const column of ['city', 'country', 'last_seen_at']) {
    expect(await refusal(ben.client.from('profiles').select(column))).toBe('42501');
  }
  expect((await ada.client.rpc('my_profile').select('city').single()).data).toEqual({ city: 'Hobart' });
  const { data } = await ben.client.from('personal_unlinks').select('reason').single();
  expect(data).toEqual({ reason: 'unlinked' });
});

test('nobody reads or changes what belongs to somebody else', async () => {
  const { people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const outsider = await newPerson('Olga');
  await ada.client.from('payids').upsert({ user_id: ada.id, payid: ' ada@example.com ' }).throwOnError();
  await ada.client.from('profile_addresses').upsert({ user_id: ada.id, addr_suburb: 'Perth' }).throwOnError();

  const readable = async (person: TestPerson) => {
    const tables = ['payids', 'profile_addresses', 'app_admins', 'push_tokens', 'friendships'];
    const rows = await Promise.all(tables.map((table) => person.client.from(table).select('*')));
    return rows.flatMap(({ data }) => data);
  };
  expect([await readable(ben), await readable(outsider)]).toEqual([[], []]);
  expect(await ask(ben, 'payids_for', { p_ids: [ada.id] })).toEqual([
    { user_id: ada.id, payid: 'ada@example.com' },
  ]);
  expect(await ask(outsider, 'payids_for', { p_ids: [ada.id] })).toEqual([]);
  expect(await refusal(stranger().from('profiles').select('*'))).toBe('42501');

  const photo = (id: string, origin: string) => `${origin}/storage/v1/object/public/avatars/${id}/avatar?v=1`;
  const own = new URL(process.env.HOVI_BACKEND_URL!).origin;
  const profile = (person: TestPerson, id: string, patch: object) =>
    refusal(person.client.from('profiles').update(patch).eq('id', id));
  expect(await profile(ben, ada.id, { name: 'Mud' })).toBe('42501');
  expect(await profile(ada, ada.id, { username: 'free_choice' })).toBe('42501');
  expect(await profile(ada, ada.id, { avatar_url: photo(ada.id, 'https://tracker.example') })).toBe('23514');
  expect(await profile(ada, ada.id, { avatar_url: photo(ben.id, own) })).toBe('23514');
  expect(await profile(ada, ada.id, { avatar_url: photo(ada.id, own), name: ' Ada L ' })).toBeNull();
  expect(await refusal(ben.client.from('payids').upsert({ user_id: ada.id, payid: 'ben@example.com' }))).toBe(
    '42501',
  );
  expect(await refusal(ben.client.rpc('svc_delete_account', { p_user: ada.id }))).toBe('42501');
});

test('a phone gets the pushes of whoever signed in on it last', async () => {
  const [ada, ben] = [await newPerson('Ada'), await newPerson('Ben')];
  const token = `token-${randomUUID()}`;
  const register = (person: TestPerson, p_timezone: string) =>
    ask(person, 'register_push_token', { p_token: token, p_platform: 'android', p_timezone });
  const tokens = async (person: TestPerson) =>
    (await person.client.from('push_tokens').select('token, timezone')).data;

  await register(ada, 'Australia/Perth');
  expect(await tokens(ada)).toEqual([{ token, timezone: 'Australia/Perth' }]);
  await register(ben, 'Mars/Olympus');
  expect([await tokens(ada), await tokens(ben)]).toEqual([[], [{ token, timezone: null }]]);
});

test('a deleted account leaves its name and its secrets, and the money stays right', async () => {
  const { id: house, people } = await newHouse('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  await spend(ada, house, { [ada.id]: 1000, [ben.id]: 1000, [cleo.id]: 1000 });
  await ada.client.from('payids').upsert({ user_id: ada.id, payid: 'ada@example.com' }).throwOnError();
  await befriend(ada, ben);
  const spot = await ask<{ id: string }>(ben, 'add_placeholder_member', {
    p_group: house,
    p_name: 'Ada Lee',
  });
  const claim = { p_group: house, p_profile: spot.id };
  const { code } = await ask<{ code: string }>(ben, 'create_claim_code', claim);
  await ask(ada, 'claim_placeholder', { p_code: code });
  const invitation = { house_id: house, email: ada.email, name: ada.name, invited_by: ben.id };
  await service()
    .from('house_invites')
    .insert({ ...invitation, accepted_at: new Date().toISOString() })
    .throwOnError();
  const before = await balances(ben, house);

  await service().rpc('svc_delete_account', { p_user: ada.id }).throwOnError();

  expect(await balances(ben, house)).toEqual(before);
  const { data: members } = await ben.client
    .from('house_members')
    .select('role, left_at, profile:profiles(name, username, avatar_url)')
    .eq('house_id', house)
    .order('joined_at');
  expect(members).toMatchObject([
    { left_at: expect.any(String), profile: { name: 'Former housemate', username: null, avatar_url: null } },
    { left_at: null, role: 'admin' },
    { left_at: null, role: 'member' },
    { left_at: expect.any(String), profile: { name: 'Former housemate' } }, // the spot that they had claimed
  ]);
  // Money is open between them, so both go on knowing who it was.
  for (const { client } of [ben, cleo]) {
    const { data } = await client.from('personal_friends').select('name, unlinked_user_id');
    expect(data).toEqual([{ name: 'Ada', unlinked_user_id: ada.id }]);
  }
  expect(await friendships(ben)).toEqual([]);
  expect((await service().from('payids').select('*').eq('user_id', ada.id)).data).toEqual([]);
  expect((await ben.client.from('house_invites').select('email')).data).toEqual([]);
  expect(await refusal(ask(ada, 'my_groups', { p_type: 'house' }))).toBe('42501');
});

test('receipt photos go with the account of whoever took them, and others’ stay', async () => {
  const { id: house, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const photo = async (taker: TestPerson) => {
    const path = `${house}/${randomUUID()}.jpg`;
    const file = new Blob(['photo'], { type: 'image/jpeg' });
    expect((await taker.client.storage.from('receipts').upload(path, file)).error).toBeNull();
    return path;
  };
  const log = async (payer: TestPerson, taker: TestPerson) =>
    spend(payer, house, { [ada.id]: 500, [ben.id]: 500 }, { receipt_path: await photo(taker) });
  await log(ada, ben);
  const expense_id = await log(ben, ada);
  const request = {
    expense_id,
    edited_by: ada.id,
    status: 'pending',
    proposal: { patch: { description: 'Lunch', receipt_path: await photo(ada) } },
  };
  await ada.client.from('expense_edits').insert(request).throwOnError();

  await service().rpc('svc_delete_account', { p_user: ada.id }).throwOnError();

  const { data: shown } = await ben.client
    .from('expenses')
    .select('created_by')
    .not('receipt_path', 'is', null);
  expect(shown).toEqual([{ created_by: ada.id }]);
  const { data: edits } = await ben.client.from('expense_edits').select('proposal');
  expect(edits).toEqual([{ proposal: { patch: { description: 'Lunch' } } }]);
  const { data: thrown } = await service().rpc('svc_trash_batch', { p_limit: 1000 });
  expect((thrown as { path: string }[]).filter(({ path }) => path.startsWith(house))).toHaveLength(2);
});

test('a home that nobody is left in goes with the last account; what others still need stays', async () => {
  const { id: alone, people } = await newHouse('Ada');
  const [ada] = people;
  const spot = await ask<{ id: string }>(ada, 'add_placeholder_member', { p_group: alone, p_name: 'Ben' });
  const claim = { p_group: alone, p_profile: spot.id };
  const { code } = await ask<{ code: string }>(ada, 'create_claim_code', claim);
  await spend(ada, alone, { [ada.id]: 500 });
  const [ben, cleo] = [await newPerson('Ben'), await newPerson('Cleo')];
  const shared = await travelTogether([ben, ada]);

  const item = { id: randomUUID(), group_id: shared, title: 'Tickets' };
  await ben.client.from('checklist_items').insert(item).throwOnError();
  for (const { id, client } of [ada, ben]) {
    const photo_path = `${shared}/${item.id}/${randomUUID()}.jpg`;
    const photo = { item_id: item.id, group_id: shared, author_id: id, photo_path };
    await client.from('checklist_comments').insert(photo).throwOnError();
  }

  const owing = await settledHouse(); // Ben and Cleo owe Ada, in money that no ledger takes
  await service().from('houses').update({ currency: 'EUR' }).eq('id', owing.id).throwOnError();
  const other = await newHouse('Dan');
  const { data: home } = await other.people[0].client.from('houses').select('invite_code').single();
  for (const mover of [owing.ada, owing.ben]) await ask(mover, 'join_house', { p_code: home!.invite_code });

  for (const { id } of [ada, owing.cleo]) {
    await service().rpc('svc_delete_account', { p_user: id }).throwOnError();
  }
  const { data: left } = await service().from('houses').select('id').in('id', [alone, shared, owing.id]);
  expect(left!.map(({ id }) => id).sort()).toEqual([shared, owing.id].sort());
  expect(await refusal(ask(cleo, 'claim_placeholder', { p_code: code }))).toBe('WC001');
  const { data: photos } = await ben.client.from('checklist_comments').select('author_id');
  expect(photos).toEqual([{ author_id: ben.id }]);
});

test('whoever leaves takes along their photo there and their plans to be away', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  for (const { id: user } of people) {
    const photo = { house_id: id, user_id: user, path: `${id}/${user}/${randomUUID()}.jpg` };
    await service().from('member_photos').insert(photo).throwOnError();
  }
  const away = (away_start: string, away_end: string) => ({
    house_id: id,
    user_id: ben.id,
    created_by: ben.id,
    away_start,
    away_end,
  });
  const plans = [away(today(-9), today(-5)), away(today(-3), today(9)), away(today(20), today(30))];
  await ben.client.from('absences').insert(plans).throwOnError();
  await ask(ben, 'leave_house', { p_house: id });

  const { data: photos } = await ada.client.from('member_photos').select('user_id');
  expect(photos).toEqual([{ user_id: ada.id }]);
  const { data: absences } = await ada.client
    .from('absences')
    .select('away_start, away_end')
    .order('away_start');
  expect(absences!.map(({ away_start }) => away_start)).toEqual([today(-9), today(-3)]);
  expect(absences![1]!.away_end < today(2)).toBe(true);
});
