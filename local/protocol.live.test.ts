/*
 * Drives a running backend through the Supabase client, and through bare `fetch` for malformed
 * requests, and compares statuses, error codes and rows. The setup makes two people and a house
 * with five items that the tests share. They depend on their order: tests that add items take them
 * away again, because others count on exactly five, and the last one deletes the house itself.
 */
import { randomUUID } from 'node:crypto';
import type { SupabaseClient } from '@supabase/supabase-js';
import { newPerson, service, stranger, type TestPerson } from './testing';

/**
 * Ada makes the house and is its admin; Bob never joins it, so he shows what an outsider gets.
 */
let ada: TestPerson;
let bob: TestPerson;
let house: string;

async function makeHouse({ client }: TestPerson): Promise<string> {
  const { data, error } = await client.rpc('create_house_with_address', {
    p_name: 'Number 7',
    p_currency: 'AUD',
    p_address: '7 Elm Street, Newtown NSW 2042',
    p_addr_number: '7',
    p_addr_street: 'Elm Street',
    p_addr_suburb: 'Newtown',
    p_addr_state: 'NSW',
    p_addr_postcode: '2042',
  });
  // The client hands errors back instead of throwing them, so a failed setup has to be raised by
  // hand.
  if (error) throw error;
  return data.id;
}

beforeAll(async () => {
  // `Promise.all` keeps the order of its list, so the names fit whoever is ready first.
  [ada, bob] = await Promise.all([newPerson('Ada'), newPerson('Bob')]);
  house = await makeHouse(ada);
  // The first letters run from a to e, so that a result can be written as a short word. Comma,
  // brackets and quotes are there to try the quoting in filters.
  const items = ['apples', 'bread', 'cheese, hard', 'dates (dry)', 'eggs "free"'];
  // Apples have no quantity; the others have the strings "1" to "4", so cheese has "2".
  const rows = items.map((name, index) => ({
    house_id: house,
    name,
    quantity: index === 0 ? null : `${index}`,
    added_by: ada.id,
  }));
  const { error } = await ada.client.from('shopping_items').insert(rows);
  if (error) throw error;
});

const items = (client: SupabaseClient = ada.client) => client.from('shopping_items');
/**
 * Bread and dates give "bd", an empty list gives "", and null gives undefined, which equals none
 * of the expected words.
 */
const namesIn = (rows: { name: string }[] | null) => rows?.map(({ name }) => name[0]).join('');

test('filters find what they say', async () => {
  // A fresh query for each case, since filters add up on a builder; ordering by name makes the
  // letters come out alphabetically.
  const read = () => items().select('name').eq('house_id', house).order('name');
  // Each key spells the items that its query must find. In `ce`, the quantity between 1 and 3
  // finds cheese and the case-blind pattern finds eggs. In `de`, the range counts from 0 and runs
  // past the end, which is allowed as long as its start lies within the rows.
  const cases = {
    a: read().is('quantity', null),
    bcde: read().not('quantity', 'is', null),
    cde: read().in('name', ['cheese, hard', 'dates (dry)', 'eggs "free"']),
    '': read().in('name', []),
    bd: read().or('name.like.*read,name.eq."dates (dry)"'),
    ce: read().or('and(quantity.gt.1,quantity.lt.3),name.ilike.EGGS%'),
    abde: read().not('name', 'like', 'cheese%'),
    acde: read().neq('name', 'bread'),
    ab: read().lte('created_at', '2999-01-01').limit(2),
    de: read().range(3, 10),
  };
  // A query is sent when it is awaited, so these run one after another.
  for (const [expected, request] of Object.entries(cases)) {
    const { data, error } = await request;
    expect({ error, found: namesIn(data) }).toEqual({ error: null, found: expected });
  }
});

test('related rows come along, nested, renamed, filtered and ordered', async () => {
  // `title:name` renames a column, and the dotted filter narrows the nested items without touching
  // the house: only cheese has the quantity "2".
  const { data, error } = await ada.client
    .from('houses')
    .select('id, title:name, house_members(role, person:profiles!inner(name)), shopping_items(name)')
    .eq('id', house)
    .eq('shopping_items.quantity', '2')
    .single();
  expect(error).toBeNull();
  expect(data).toEqual({
    id: house,
    title: 'Number 7',
    house_members: [{ role: 'admin', person: { name: 'Ada' } }],
    shopping_items: [{ name: 'cheese, hard' }],
  });

  // With `referencedTable`, order and limit apply to the nested rows: from the end of the
  // alphabet, the first two are eggs and dates, hence "ed".
  const latest = await ada.client
    .from('houses')
    .select('shopping_items(name)')
    .eq('id', house)
    .order('name', { referencedTable: 'shopping_items', ascending: false })
    .limit(2, { referencedTable: 'shopping_items' });
  expect(namesIn(latest.data![0]!.shopping_items)).toBe('ed');

  // With `!inner`, a house without a matching item drops out itself: "bread" keeps the one house,
  // "caviar" leaves an empty list.
  const inner = (name: string) =>
    ada.client.from('houses').select('id, shopping_items!inner(name)').eq('shopping_items.name', name);
  expect((await inner('bread')).data).toHaveLength(1);
  expect((await inner('caviar')).data).toEqual([]);
});

test('counts and pages', async () => {
  // The count covers all five matches although the range, which includes both ends, brings two; an
  // incomplete answer has status 206.
  const first = await items()
    .select('name', { count: 'exact' })
    .eq('house_id', house)
    .order('name')
    .range(0, 1);
  expect(first).toMatchObject({ count: 5, status: 206, data: [{ name: 'apples' }, { name: 'bread' }] });
  // A `head` request brings the count but no rows.
  const head = await items().select('*', { count: 'exact', head: true }).eq('house_id', house);
  expect(head).toMatchObject({ count: 5, data: null, error: null });
  // A range that starts behind the last row is an error when a count is asked for, not an empty
  // page.
  const beyond = await items().select('*', { count: 'exact' }).eq('house_id', house).range(10, 20);
  expect(beyond).toMatchObject({ status: 416, error: { code: 'PGRST103' } });
});

test('writes answer rows only when asked, and undo what single() refuses', async () => {
  const row = (name: string) => ({ house_id: house, name, added_by: ada.id });
  // Without `select()` the written row is not sent back, so `data` is null even on success.
  expect(await items().insert(row('tea'))).toMatchObject({ status: 201, data: null, error: null });
  const ticked = await items().update({ done: true }).eq('name', 'tea').select('name, done').single();
  expect(ticked).toMatchObject({ status: 200, data: { name: 'tea', done: true } });

  // Two rows cannot satisfy `single()`. The refusal has to undo the insert as well, which the
  // search for "salt" below proves.
  const two = await items()
    .insert([row('salt'), row('salt')])
    .select()
    .single();
  expect(two).toMatchObject({
    status: 406,
    error: { code: 'PGRST116', details: 'The result contains 2 rows' },
  });
  expect((await items().select().eq('name', 'salt')).data).toEqual([]);
  // Unlike `single()`, `maybeSingle()` takes no row at all as null.
  expect((await items().select().eq('name', 'salt').maybeSingle()).data).toBeNull();

  expect(await items().delete().eq('name', 'tea')).toMatchObject({ status: 204, error: null });
  // A delete without any filter must be refused; if it went through, the tests after this one
  // would lose their items.
  const everything = await (items().delete() as unknown as PromiseLike<object>);
  expect(everything).toMatchObject({ status: 400, error: { code: '21000' } });
});

test('an upsert merges or leaves alone what is there', async () => {
  const admin = service();
  // One id for all the writes makes the second and third collide with the row of the first.
  const id = randomUUID();
  const write = (name: string, options?: object) =>
    admin
      .from('shopping_items')
      .upsert({ id, name, house_id: house, added_by: ada.id }, options)
      .select('name');
  // Status 201 tells of a new row, 200 of a merge into an existing one.
  expect(await write('rice')).toMatchObject({ status: 201, data: [{ name: 'rice' }] });
  expect(await write('brown rice')).toMatchObject({ status: 200, data: [{ name: 'brown rice' }] });
  // With `ignoreDuplicates` nothing is written, so no row comes back. The delete below still finds
  // "brown rice", which proves that the row was left alone, and it also clears up.
  expect((await write('red rice', { onConflict: 'id', ignoreDuplicates: true })).data).toEqual([]);
  expect((await items().delete().eq('id', id).select('name')).data).toEqual([{ name: 'brown rice' }]);
});

test('everybody meets their own rights', async () => {
  // Rows that Bob may not read are simply absent, without an error; the same goes for his update,
  // which finds nothing to change. His insert, in contrast, is refused outright.
  expect((await items(bob.client).select()).data).toEqual([]);
  const intruder = await items(bob.client).insert({ house_id: house, name: 'x', added_by: bob.id });
  expect(intruder).toMatchObject({ status: 403, error: { code: '42501' } });
  expect((await items(bob.client).update({ done: true }).eq('house_id', house).select()).data).toEqual([]);
  // The code is the same as for Bob's insert, but the status is 401 instead of 403.
  expect(await items(stranger()).select()).toMatchObject({ status: 401, error: { code: '42501' } });
});

test('functions answer nothing, a value or rows, and refuse in their own words', async () => {
  const { client } = ada;
  expect(await client.rpc('touch_last_seen')).toMatchObject({ status: 204, data: null, error: null });
  expect(typeof (await client.rpc('check_username', { p_username: 'ada' })).data).toBe('string');
  // Rows from a function can be selected, nested and filtered like those of a table. The single
  // nested item has no set order, so any name will do.
  const groups = await client
    .rpc('my_groups', { p_type: 'house' })
    .select('name, shopping_items(name)')
    .eq('id', house)
    .limit(1, { referencedTable: 'shopping_items' });
  expect(groups.data).toEqual([{ name: 'Number 7', shopping_items: [{ name: expect.any(String) }] }]);

  // This one keeps its count of wrong tries: it does not raise, but sets `response.status`.
  const wrong = await client.rpc('preview_claim', { p_code: 'NOTACODE' });
  expect(wrong).toMatchObject({ status: 400, data: null, error: { code: 'WC001' } });
  // A random id belongs to no group, and the function answers that with a refusal of rights.
  const raised = await client.rpc('set_group_note', { p_group: randomUUID(), p_note: 'x' });
  expect(raised).toMatchObject({ status: 403, error: { code: '42501' } });
  const unknown = await client.rpc('open_sesame', { a: 1 });
  expect(unknown).toMatchObject({ status: 404, error: { code: 'PGRST202' } });
});

test('whatever comes in, the answer has the shape of this interface', async () => {
  // Requests go out by plain `fetch` here, because the client would not let most of these
  // malformed ones be written.
  const headers = {
    apikey: process.env.HOVI_BACKEND_SECRET!,
    'content-type': 'application/json',
  };
  // The codes with `PGRST` belong to the REST interface, five-character ones such as 42703 are
  // Postgres's own. `constructor` stands beside `caviar` because JavaScript objects inherit that
  // name, so a careless lookup would take it for a known column. The last path ends in a broken
  // percent escape.
  const cases: [status: number, code: string, path: string, init?: RequestInit][] = [
    [404, 'PGRST205', 'caviar'],
    [404, 'PGRST125', 'profiles/1/2'],
    [400, '42703', 'profiles?select=caviar'],
    [400, '22P02', 'profiles?id=eq.1'],
    [400, '42703', 'profiles?caviar=eq.1'],
    [400, 'PGRST100', 'profiles?id=equals.1'],
    [400, 'PGRST100', 'profiles?id'],
    [400, 'PGRST100', 'profiles?select=id,,name('],
    [400, 'PGRST100', 'profiles?or=(id.eq.1'],
    [400, 'PGRST100', 'profiles?limit=-1'],
    [400, 'PGRST108', 'profiles?houses.name=eq.x'],
    [400, 'PGRST123', 'profiles?select=id.count()'],
    [400, 'PGRST200', 'profiles?select=shopping_items(id)'],
    [400, '22021', 'profiles?name=eq.%00'],
    [400, '42601', `profiles?select=id::text%20from%20x`],
    [400, 'PGRST102', 'shopping_items', { method: 'POST', body: '{' }],
    [400, 'PGRST102', 'shopping_items', { method: 'POST', body: '[1]' }],
    [400, 'PGRST204', 'shopping_items', { method: 'POST', body: '{"caviar":1}' }],
    [400, 'PGRST204', 'shopping_items', { method: 'POST', body: '{"constructor":1}' }],
    [400, '23502', 'shopping_items', { method: 'POST', body: '{}' }],
    [405, 'PGRST117', 'shopping_items', { method: 'PUT', body: '{}' }],
    [406, 'PGRST106', 'users', { headers: { ...headers, 'accept-profile': 'auth' } }],
    [406, 'PGRST107', 'profiles', { headers: { ...headers, accept: 'text/csv' } }],
    [400, 'bad_request', 'profiles%'],
  ];
  for (const [status, code, path, init] of cases) {
    // `init` is spread last and replaces `headers` as a whole, so cases with headers of their own
    // have to repeat the common ones.
    const response = await fetch(`${process.env.HOVI_BACKEND_URL}/rest/v1/${path}`, { headers, ...init });
    const body = await response.json();
    // The path is on both sides so that a failure names its case.
    expect({ path, status: response.status, ...body }).toMatchObject({ path, status, code });
    // `toMatchObject` lets extra keys pass; this holds the error body to exactly these four.
    expect(Object.keys(body).sort()).toEqual(['code', 'details', 'hint', 'message']);
  }
});

test('live channels tell listeners of the rows they may read', async () => {
  const heard: Record<string, { event: string; new: object; old: object }[]> = { ada: [], bob: [] };
  // Resolves once the server has confirmed the channel; a change made earlier could be missed.
  const listen = ({ client }: TestPerson, who: string) =>
    new Promise<void>((resolve, reject) => {
      client
        .channel(`group:${house}`)
        .on(
          'postgres_changes',
          { event: '*', schema: 'public', table: 'houses', filter: `id=eq.${house}` },
          (change) => heard[who]!.push({ event: change.eventType, new: change.new, old: change.old }),
        )
        .subscribe((status, error) => {
          if (status === 'SUBSCRIBED') resolve();
          else if (status === 'CHANNEL_ERROR') reject(error);
        });
    });
  // Looks every 20 milliseconds for up to 30 seconds. Running out of time does not throw: the
  // comparison at the end then fails and shows what was heard. Only Ada's list is watched.
  const hears = async (count: number) => {
    const until = Date.now() + 30_000;
    while (heard.ada!.length < count && Date.now() < until) {
      await new Promise((resolve) => setTimeout(resolve, 20));
    }
  };
  await Promise.all([listen(ada, 'ada'), listen(bob, 'bob')]);
  // A change to another house must reach neither listener, since both filter by the id of the
  // shared one.
  const other = await makeHouse(await newPerson('Cleo'));
  await service().from('houses').update({ name: 'Elsewhere' }).eq('id', other);
  await ada.client.from('houses').update({ name: 'Number 8' }).eq('id', house);
  // The update has to arrive before the house is deleted, so that it is judged while Ada's right
  // to read the row still exists.
  await hears(1);
  // This takes away the shared house, so tests that need it have to stand above this one.
  await service().from('houses').delete().eq('id', house);
  await hears(2);
  // Of a deleted row nothing but its key is told, and that to everybody who asked for this very one.
  const gone = { event: 'DELETE', new: {}, old: { id: house } };
  expect(heard.ada).toEqual([
    { event: 'UPDATE', new: expect.objectContaining({ id: house, name: 'Number 8' }), old: { id: house } },
    gone,
  ]);
  // Bob may not read the house, so he misses the update, yet he hears of the deletion.
  expect(heard.bob).toEqual([gone]);
  // Open channels would hold their connections beyond the end of the test.
  await Promise.all([ada.client.removeAllChannels(), bob.client.removeAllChannels()]);
});
