import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { waitFor } from '@testing-library/react-native';
import { decode, encode } from 'jpeg-js';
import { ask, newHouse } from '../../local/household';
import { localTest } from '../../local/local-test';
import { newPerson, outbox, service, stranger, type TestPerson } from '../../local/testing';

const url = process.env.HOVI_BACKEND_URL;
const STAFF = 'team@hovi.local';

/** The answer of an edge function; a refusal has its status. */
async function call(person: { client: TestPerson['client'] }, name: string, body: object = {}) {
  const { data, error } = await person.client.functions.invoke(name, { body });
  return error ? { status: error.context.status, ...(await error.context.json()) } : data;
}

async function withPhone(person: TestPerson, token = `phone-${randomUUID()}`): Promise<string> {
  await ask(person, 'register_push_token', { p_token: token, p_platform: 'android' });
  return token;
}

async function staffMember(): Promise<TestPerson> {
  const person = await newPerson('Stella Staff');
  const { error } = await service().from('app_admins').insert({ user_id: person.id });
  if (error) throw error;
  return person;
}

async function sharedLedger() {
  const { people } = await newHouse('Ann Lee', 'Ben Ray');
  const [ann, ben] = people;
  const friend = await ask<string>(ann, 'link_housemate', { p_user: ben.id });
  return { ann, ben, friend };
}

localTest('a push tells what happened once, and only what happened', async () => {
  const { ann, ben, friend } = await sharedLedger();
  const phone = await withPhone(ben);
  const entry = {
    id: randomUUID(),
    owner_id: ann.id,
    friend_id: friend,
    kind: 'they_owe',
    amount: 12.5,
    note: 'Taxi',
    occurred_on: '2026-03-01',
  };
  await ann.client.from('personal_entries').insert(entry);
  const ring = { event: 'friend.entry', id: entry.id };
  expect(await call(ann, 'push', ring)).toEqual({ ok: true });
  expect(await call(ann, 'push', ring)).toEqual({ ok: true });
  expect(await call(ann, 'push', { event: 'friend.entry', id: randomUUID() })).toEqual({ ok: true });

  const { data: inbox } = await ben.client.from('notifications').select().eq('kind', 'friends');
  expect(inbox).toMatchObject([
    {
      title: 'Ann recorded that you owe them',
      body: '$12.50 — Taxi. Open your ledger with them to check it.',
    },
  ]);
  const pushes = await outbox('pushes', phone);
  expect(pushes).toMatchObject([
    { title: inbox?.[0].title, data: { path: inbox?.[0].path, notificationId: inbox?.[0].id } },
  ]);
  expect(await call(ann, 'push', { event: 'made.up', id: entry.id })).toMatchObject({ status: 400 });
  expect(await call({ client: stranger() }, 'push', ring)).toMatchObject({ status: 401 });
});

localTest('a phone with a token of another project silences nobody beside it', async () => {
  const { id, people } = await newHouse('Ann', 'Ben', 'Eve');
  const [ann, ben, eve] = people;
  const phones = [await withPhone(ben), await withPhone(eve, `elsewhere/${randomUUID()}`)];
  const alert = { id: randomUUID(), house_id: id, sender: ann.id, body: 'The plumber is here.' };
  await ann.client.from('house_alerts').insert(alert).throwOnError();
  await call(ann, 'push', { event: 'alert.posted', id: alert.id });
  for (const phone of phones) expect(await outbox('pushes', phone)).toHaveLength(1);
});

test('a bill tells each friend of their own share', async () => {
  const { people } = await newHouse('Ann Lee', 'Ben Ray', 'Cy Dee');
  const [ann, ...friends] = people;
  const shares: object[] = [{ friend_id: null, amount: 10 }];
  for (const [index, person] of friends.entries()) {
    const friend_id = await ask<string>(ann, 'link_housemate', { p_user: person.id });
    shares.push({ friend_id, amount: 20 + index });
  }
  const id = await ask<string>(ann, 'save_personal_split', {
    p_split: null,
    p_description: 'Dinner',
    p_total: 51,
    p_spent_on: '2026-03-01',
    p_paid_by: null,
    p_mode: 'exact',
    p_shares: shares,
  });
  await call(ann, 'push', { event: 'friend.split', id });
  const heard = await Promise.all(
    friends.map(
      async ({ client }) => (await client.from('notifications').select('body').eq('kind', 'friends')).data,
    ),
  );
  expect(heard).toEqual([[{ body: 'Dinner — $20.00' }], [{ body: 'Dinner — $21.00' }]]);
});

localTest('housemates are invited by mail once a day', async () => {
  const { id: houseId, people } = await newHouse('Ann Lee');
  const ann = people[0];
  const email = `zoe.${randomUUID()}@example.com`;
  const invitees = [
    { name: 'Zoe', email: ` ${email.toUpperCase()}` },
    { name: 'Me', email: ann.email },
  ];
  const invite = () => call(ann, 'invite-housemates', { houseId, invitees });
  expect(await invite()).toMatchObject({
    results: [
      { email, sent: true, emailed: true },
      { sent: false, emailed: false, error: expect.any(String) },
    ],
  });
  expect((await invite()).results[0]).toEqual({ email, name: 'Zoe', sent: true, emailed: false });
  expect(await outbox('mailbox', email)).toMatchObject([{ subject: 'Ann Lee invited you to Home on Hovi' }]);
  expect(await call(ann, 'invite-housemates', { houseId, check: email })).toEqual({
    isSelf: false,
    inThisHouse: false,
    alreadyInvited: true,
  });
  const outsider = await newPerson('Otto');
  expect(await call(outsider, 'invite-housemates', { houseId, check: email })).toEqual({
    error: expect.any(String),
  });
});

localTest('an invitation to a ledger is mailed once, by its maker, and accepted by its link', async () => {
  const [ann, ben] = await Promise.all([newPerson('Ann Lee'), newPerson('Ben Ray')]);
  const email = `zoe.${randomUUID()}@example.com`;
  const { invite_id } = await ask<{ invite_id: string }>(ann, 'invite_to_ledger_by_email', {
    p_name: 'Zoe',
    p_email: email,
  });
  expect(await call(ben, 'ledger-invite-email', { invite_id })).toMatchObject({ status: 404 });
  expect(await call(ann, 'ledger-invite-email', { invite_id })).toEqual({ ok: true });
  expect(await call(ann, 'ledger-invite-email', { invite_id })).toMatchObject({ status: 404 });
  const mails = await outbox('mailbox', email);
  expect(mails).toHaveLength(1);
  // Whoever got the mail may use Hovi with another address.
  const [, p_code] = /\/friend-invite\/(\w+)/.exec(mails[0]!.text!)!;
  await ask(ben, 'accept_friend_invite', { p_code });
  const shared = await ann.client.from('personal_friends').select('name, linked_user_id').throwOnError();
  expect(shared.data).toEqual([{ name: 'Zoe', linked_user_id: ben.id }]);
});

localTest('somebody who has blocked the inviter gets no mail, and the inviter cannot tell', async () => {
  const { id: houseId, people } = await newHouse('Ann Lee');
  const ann = people[0];
  const answersFor = async (email: string) => {
    const invitees = [{ name: 'Friend', email }];
    const { results } = await call(ann, 'invite-housemates', { houseId, invitees });
    const args = { p_name: 'Friend', p_email: email };
    const { invite_id, state, send_email } = await ask<{
      invite_id: string;
      state: string;
      send_email: boolean;
    }>(ann, 'invite_to_ledger_by_email', args);
    const { sent, emailed } = results[0];
    return [sent, emailed, state, send_email, await call(ann, 'ledger-invite-email', { invite_id })];
  };
  const mailedToday = async (email: string) => {
    const mail = { p_key: `invitation to:${email}`, p_most: 3, p_seconds: 86_400 };
    for (let n = 0; n < 3; n++) await service().rpc('svc_limit', mail).throwOnError();
  };
  for (const hadEnough of [false, true]) {
    const ben = await newPerson('Ben Ray');
    await ask(ben, 'block_user', { p_user: ann.id });
    const stranger = `zoe.${randomUUID()}@example.com`;
    if (hadEnough) await Promise.all([ben.email, stranger].map(mailedToday));
    expect(await answersFor(ben.email)).toEqual(await answersFor(stranger));
    expect(await outbox('mailbox', ben.email)).toEqual([]);
  }
});

localTest('reports reach the staff once', async () => {
  const [ann, ben] = await Promise.all([newPerson('Ann Lee'), newPerson('Ben Ray')]);
  const id = await ask<string>(ann, 'report_user', { p_user: ben.id, p_reason: 'spam', p_details: 'Ads' });
  const report = {
    user_id: ann.id,
    source: 'device',
    reason: 'corrected',
    lines: [{ text: 'MILK 3.00' }],
    scanned: { total: 3 },
    corrected: { total: 4 },
  };
  const scan = await ann.client.from('scan_reports').insert(report).select('id').single();
  const calls: [string, object, string][] = [
    ['report-user', { id }, id],
    ['report-scan', { reportId: scan.data?.id }, scan.data?.id],
  ];
  for (const [name, body, number] of calls) {
    const mails = async () =>
      (await outbox('mailbox', STAFF)).filter(({ text }) => text?.includes(number)).length;
    const counts: number[] = [];
    for (const person of [ben, ann, ann]) {
      expect(await call(person, name, body)).toEqual({ ok: true });
      counts.push(await mails());
    }
    expect(counts).toEqual([0, 1, 1]);
  }

  const left = await ann.client.from('scan_reports').insert(report).select('id').single();
  const created_at = new Date(Date.now() - 180_000).toISOString();
  await service().from('scan_reports').update({ created_at }).eq('id', left.data!.id).throwOnError();
  await call({ client: service() }, 'jobs', { job: 'mail' });
  expect((await outbox('mailbox', STAFF)).filter(({ text }) => text?.includes(left.data!.id))).toHaveLength(
    1,
  );
});

localTest('staff read and answer support chats; others find nothing there', async () => {
  const [ann, staff] = await Promise.all([newPerson('Ann Lee'), staffMember()]);
  const phone = await withPhone(ann);
  const message_id = randomUUID();
  const [sent] = await ask<{ thread_id: string }[]>(ann, 'send_support_message', {
    p_message_id: message_id,
    p_thread: null,
    p_kind: 'help',
    p_body: `Where is my money? ${message_id}`,
    p_attachments: [],
  });
  const thread_id = sent!.thread_id;
  expect(await call(ann, 'support-send', { message_id })).toEqual({ ok: true });
  const mail = (await outbox('mailbox', STAFF))[0]!;
  expect(mail.text).toContain(message_id);
  expect(mail.text).toContain(`/hq/support/${thread_id}`);

  expect(await call(ann, 'support-admin', { action: 'list', filter: 'all' })).toMatchObject({ status: 403 });
  expect(await call(staff, 'support-admin', { action: 'thread', thread_id: randomUUID() })).toMatchObject({
    status: 404,
  });
  expect(await call(staff, 'support-admin', { action: 'thread', thread_id })).toMatchObject({
    thread: { waiting: true, person: { name: 'Ann Lee' } },
    messages: [{ id: message_id, author: 'user' }],
    photos: {},
  });
  const reply = { action: 'reply', thread_id, body: 'In your ledger.', request_id: randomUUID() };
  for (let time = 0; time < 2; time++) {
    expect(await call(staff, 'support-admin', reply)).toMatchObject({
      thread: { waiting: false },
      message_id: reply.request_id,
    });
  }
  expect(await outbox('pushes', phone)).toMatchObject([{ data: { path: `/chat/${thread_id}` } }]);
});

localTest('an announcement goes to everybody once, from staff alone', async () => {
  const [ann, staff] = await Promise.all([newPerson('Ann Lee'), staffMember()]);
  const phone = await withPhone(ann);
  const message = { kind: 'announcement', title: 'Hello', body: 'We are back.', request_id: randomUUID() };
  expect(await call(ann, 'announce', { ...message, dry_run: true })).toMatchObject({ status: 403 });
  const reach = await call(staff, 'announce', { ...message, request_id: undefined, dry_run: true });
  expect(reach.devices).toBeGreaterThan(0);
  expect(await call(staff, 'announce', { ...message, path: 'https://example.com' })).toMatchObject({
    status: 400,
  });
  const answer = await call(staff, 'announce', message);
  expect(answer).toEqual({ people: expect.any(Number), accepted: expect.any(Number) });
  await call(staff, 'announce', message);
  expect(await outbox('pushes', phone)).toMatchObject([{ title: 'Hello', body: 'We are back.' }]);

  // A call that ended before everybody had it is gone on with by the clock.
  const cut = {
    p_caller: staff.id,
    p_request: randomUUID(),
    p_kind: 'announcement',
    p_link: null,
    p_dry: false,
  };
  const { data } = await service().rpc('svc_announce', { ...cut, p_title: 'Again', p_body: 'Still here.' });
  const sent = () => service().from('announcements');
  await sent().update({ created_at: '2026-01-01' }).eq('id', data.id).throwOnError();
  expect(await call({ client: service() }, 'jobs', { job: 'announce' })).toEqual({ ok: true });
  // The backend's own clock may have been faster, and still be at it.
  await waitFor(
    async () => {
      expect(await outbox('pushes', phone)).toMatchObject([{ title: 'Again' }, { title: 'Hello' }]);
      const { data: reached } = await sent().select('people, phones').eq('id', data.id).single();
      expect(reached!.people).toBeGreaterThanOrEqual(answer.people);
      expect(reached!.phones).toBeGreaterThanOrEqual(answer.accepted);
    },
    { timeout: 60_000 },
  );
});

test('a photo gives its person a colour', async () => {
  const ann = await newPerson('Ann Lee');
  const side = 64;
  const pixels = Buffer.from(Array.from({ length: side * side }, () => [0, 90, 200, 255]).flat());
  const photo = encode({ width: side, height: side, data: pixels }, 90).data;
  const avatars = ann.client.storage.from('avatars');
  const path = `${ann.id}/avatar`;
  await avatars.upload(path, new Uint8Array(photo).buffer, { contentType: 'image/jpeg', upsert: true });
  const avatar_url = `${avatars.getPublicUrl(path).data.publicUrl}?v=1`;
  await ann.client.from('profiles').update({ avatar_url }).eq('id', ann.id);
  expect(await call(ann, 'photo-colour', { kind: 'avatar' })).toEqual({ ok: true });
  const { data } = await ann.client.from('profiles').select('avatar_color').eq('id', ann.id).single();
  expect(data?.avatar_color).toMatch(/^#0[0-3]5[8-C]C[6-A]$/);
});

localTest('a receipt is read from a photo, and only from a photo', async () => {
  const ann = await newPerson('Ann Lee');
  const read = (content: Buffer, more: object = {}) =>
    call(ann, 'parse-receipt', { imageBase64: content.toString('base64'), mediaType: 'image/jpeg', ...more });
  const picture = Buffer.from(await (await fetch(`${url}/local/photos/1.png`)).arrayBuffer());
  expect(await read(picture)).toMatchObject({ configured: true, source: 'textract', items: [] });
  expect(await read(picture, { engine: 'payment' })).toEqual({ configured: false });
  expect(await read(Buffer.from('<svg/>'))).toMatchObject({ status: 400 });
  const photo = readFileSync('assets/onboarding/receipt.jpg');
  expect(await read(photo.subarray(0, 20))).toMatchObject({ status: 422 });
  // The next one is read as if nothing had happened.
  const { lines } = await read(photo);
  const rows = lines.map(({ text }: { text: string }) => text);
  expect(rows.indexOf('TAX INVOICE')).toBeLessThan(rows.indexOf('TOTAL $74.31'));
});

/** A photo of a receipt that lies on a table of speckled stone. */
function onStone(receipt: Buffer): Buffer {
  const paper = decode(receipt);
  const [width, height] = [2 * paper.width, paper.height + 200];
  const data = Buffer.alloc(4 * width * height);
  for (let at = 0; at < width * height; at++) {
    const [column, row] = [Math.floor((at % width) / 6), Math.floor(at / width / 6)];
    data.fill(120 + 60 * ((43758 * Math.sin(127 * column + 311 * row)) % 1), 4 * at, 4 * at + 3);
  }
  for (let row = 0; row < paper.height; row++) {
    const print = paper.data.subarray(4 * row * paper.width, 4 * (row + 1) * paper.width);
    data.set(print, 4 * ((row + 100) * width + paper.width / 2));
  }
  return encode({ width, height, data }, 85).data;
}

localTest('the table under a receipt is not read', async () => {
  // From the reader itself: the function between gives up after half a minute, which a busy machine may need.
  const answer = await fetch(`${url}/local/reader`, {
    method: 'POST',
    headers: { 'content-type': 'image/jpeg', authorization: `Bearer ${process.env.HOVI_BACKEND_SECRET}` },
    body: new Uint8Array(onStone(readFileSync('assets/onboarding/receipt.jpg'))),
  });
  const { lines } = await answer.json();
  const rows = lines.map(({ text }: { text: string }) => text);
  expect(rows).toEqual(expect.arrayContaining(['TAX INVOICE', 'Coke No Sugar 1.25L 4.50', 'TOTAL $74.31']));
  expect(rows.length).toBeLessThan(25);
});

test('a deleted account leaves its friends their balance, and its session opens nothing', async () => {
  const { ann, ben, friend } = await sharedLedger();
  const entry = {
    owner_id: ann.id,
    friend_id: friend,
    kind: 'they_owe',
    amount: 7,
    occurred_on: '2026-03-01',
  };
  await ann.client.from('personal_entries').insert(entry);
  expect(await call(ann, 'delete-account')).toEqual({ ok: true });
  expect(await call(ann, 'delete-account')).toMatchObject({ status: 401 });
  const renamed = await ann.client.from('profiles').update({ name: 'Ann' }).eq('id', ann.id);
  expect(renamed.error?.code).toBe('42501');
  expect(await ask(ben, 'personal_ledger_summary', {})).toMatchObject([{ cents: -700 }]);
  const { data } = await ben.client.from('profiles').select('name').eq('id', ann.id).single();
  expect(data?.name).toBe('Former housemate');
});

test('only the backend runs its jobs', async () => {
  const ann = await newPerson('Ann Lee');
  expect(await call(ann, 'jobs', { job: 'purge' })).toMatchObject({ status: 401 });
  for (const job of ['deliver', 'announce', 'mail', 'trash', 'purge', 'remind']) {
    expect(await call({ client: service() }, 'jobs', { job })).toEqual({ ok: true });
  }
  expect(await call({ client: service() }, 'jobs', { job: 'constructor' })).toMatchObject({ status: 400 });
});
