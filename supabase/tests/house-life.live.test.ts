import { randomUUID } from 'node:crypto';
import { ask, newHouse, newTrip, refusal, today } from '../../local/household';
import { newPerson, type TestPerson } from '../../local/testing';

/** Rows of a table as one person meets them. */
const rows = ({ client }: TestPerson, table: string) => client.from(table);

const write = async <T>(request: PromiseLike<{ data: T; error: unknown }>): Promise<NonNullable<T>> => {
  const { data, error } = await request;
  if (error) throw error;
  return data as NonNullable<T>;
};

const house = async () => {
  const { id, people } = await newHouse('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  return { id, ada, ben, cleo, eve: await newPerson('Eve') };
};

test('an alert is seen and answered by everybody, changed by its sender and admins', async () => {
  const { id, ada, ben, cleo, eve } = await house();
  const text = { house_id: id, sender: ben.id, body: '  No water  ', expires_at: null };
  const alert = await write(rows(ben, 'house_alerts').insert(text).select().single());
  const about = { alert_id: alert.id };
  for (let turn = 0; turn < 2; turn++) {
    const seen = { ...about, user_id: ada.id };
    const options = { onConflict: 'alert_id,user_id', ignoreDuplicates: true };
    expect(await refusal(rows(ada, 'house_alert_views').upsert(seen, options))).toBeNull();
  }
  const react = (person: TestPerson, emoji: string, user = person.id) =>
    refusal(
      rows(person, 'house_alert_reactions').upsert(
        { ...about, user_id: user, emoji },
        { onConflict: 'alert_id,user_id' },
      ),
    );
  expect([await react(ada, '👍'), await react(ada, '❤️'), await react(cleo, '🍕')]).toEqual([
    null,
    null,
    '23514',
  ]);
  expect([await react(cleo, '👍', ada.id), await react(eve, '👍')]).toEqual(['42501', '42501']);
  const mine = { user_id: cleo.id, emoji: '😂' };
  await rows(cleo, 'house_alert_reactions').update(mine).eq('user_id', ada.id);

  const read = 'body, views:house_alert_views(user_id), reactions:house_alert_reactions(user_id, emoji)';
  expect(await write(rows(cleo, 'house_alerts').select(read).eq('id', alert.id))).toEqual([
    { body: 'No water', views: [{ user_id: ada.id }], reactions: [{ user_id: ada.id, emoji: '❤️' }] },
  ]);

  const end = { expires_at: '2030-01-01T00:00:00Z' };
  const change = (person: TestPerson) => refusal(rows(person, 'house_alerts').update(end).eq('id', alert.id));
  expect([await change(cleo), await change(eve), await change(ben), await change(ada)]).toEqual([
    '42501',
    '42501',
    null,
    null,
  ]);
  const remove = (person: TestPerson) => refusal(rows(person, 'house_alerts').delete().eq('id', alert.id));
  expect([await remove(cleo), await remove(eve), await remove(ben)]).toEqual(['42501', null, null]);
  expect(await change(ada)).toBe('42501');
});

test('tonight’s meal: one a day, cleared and brought back as it was', async () => {
  const { id, ada, ben, eve } = await house();
  const dinner = { house_id: id, meal_date: today(), description: 'Dal', added_by: ben.id };
  const meal = await write(rows(ben, 'house_meals').insert(dinner).select().single());
  expect(await refusal(rows(ada, 'house_meals').insert({ ...dinner, added_by: ada.id }))).toBe('23505');
  await write(rows(ada, 'house_meals').delete().eq('id', meal.id).select());

  const restore = (person: TestPerson, more = {}) =>
    refusal(
      ask(person, 'restore_house_meal', {
        p_id: meal.id,
        p_house: id,
        p_date: meal.meal_date,
        p_description: meal.description,
        p_added_by: meal.added_by,
        p_updated_by: null,
        p_created_at: meal.created_at,
        p_updated_at: meal.updated_at,
        ...more,
      }),
    );
  expect([await restore(eve), await restore(ada, { p_added_by: eve.id })]).toEqual(['42501', 'WE012']);
  expect([await restore(ada), await restore(ada)]).toEqual([null, null]);
  expect(await restore(ada, { p_id: randomUUID() })).toBe('23505');
  expect(await write(rows(ben, 'house_meals').select())).toEqual([meal]);
});

test('a roster keeps the order of its people and one mark per duty', async () => {
  const { id, ada, ben, eve } = await house();
  const days = `{"${ben.id}": [0, 2], "${ada.id}": [1]}`;
  const roster = { house_id: id, name: 'Cooking', icon: 'cooking', mode: 'weekdays', cadence: 'weekly' };
  const more = { weekday_assignments: JSON.parse(days), rotation: [], anchor_date: today() };
  await write(
    rows(ada, 'rosters')
      .insert({ ...roster, ...more })
      .select(),
  );
  const [stored] = await write(rows(ben, 'rosters').select().ilike('name', '%cook%'));
  expect(Object.keys(stored!.weekday_assignments)).toEqual([ben.id, ada.id]);

  const mark = { roster_id: stored!.id, period_index: -3, completed_by: ben.id };
  const tick = (person: TestPerson) => refusal(rows(person, 'roster_completions').insert(mark));
  expect([await tick(eve), await tick(ada), await tick(ben)]).toEqual(['42501', null, '23505']);
  await write(rows(ben, 'rosters').update({ active: false }).eq('id', stored!.id).select());
  expect(await refusal(rows(ben, 'rosters').delete().eq('id', stored!.id))).toBe('42501');
});

test('shopping: what was cleared comes back whole, whoever had added it', async () => {
  const { id, ada, ben, eve } = await house();
  const item = (person: TestPerson, name: string) => ({
    id: randomUUID(),
    house_id: id,
    name,
    added_by: person.id,
  });
  await write(rows(ada, 'shopping_items').insert(item(ada, 'Milk')).select());
  await write(rows(ben, 'shopping_items').insert(item(ben, 'Bread')).select());
  await write(rows(ben, 'shopping_items').update({ done: true }).eq('house_id', id).select());
  const columns = 'id, house_id, name, quantity, added_by, done, created_at';
  const before = await write(rows(ada, 'shopping_items').select(columns).order('created_at'));
  const cleared = await write(
    rows(ada, 'shopping_items').delete().match({ house_id: id, done: true }).select(columns),
  );
  expect(cleared).toHaveLength(2);
  expect(await refusal(rows(ada, 'shopping_items').insert(cleared))).toBeNull();
  expect(await write(rows(ben, 'shopping_items').select(columns).order('created_at'))).toEqual(before);
  expect(await refusal(rows(ada, 'shopping_items').insert(item(eve, 'Cake')))).toBe('42501');
  expect(await refusal(rows(eve, 'shopping_items').insert(item(eve, 'Cake')))).toBe('42501');
  expect(await write(rows(eve, 'shopping_items').select())).toEqual([]);
});

test('a trip’s list: in order, ticked under one’s name, with photos that their author or the organiser removes', async () => {
  const { id, people } = await newTrip('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  const items = (person: TestPerson) => rows(person, 'checklist_items');
  const columns = '*, comments:checklist_comments(id, photo_path)';
  const add = (person: TestPerson, title: string) =>
    write(items(person).insert({ id: randomUUID(), group_id: id, title }).select(columns).single());
  const first = await add(ben, ' Tent ');
  const second = await add(ada, 'Torch');
  expect(first).toMatchObject({ title: 'Tent', added_by: ben.id, done_by: null, comments: [] });
  expect(second.sort_key).toBeGreaterThan(first.sort_key);

  await write(items(cleo).update({ done_at: new Date().toISOString() }).eq('id', first.id).select());
  expect(await write(items(ada).select().eq('id', first.id))).toMatchObject([{ done_by: cleo.id }]);
  await write(items(ada).update({ done_at: null, note: ' ' }).eq('id', first.id).select());
  expect(await write(items(ada).select().eq('id', first.id))).toMatchObject([{ done_by: null, note: null }]);

  const photo = (item = first.id, path = `${id}/${item}/${randomUUID()}.jpg`) => ({
    item_id: item,
    group_id: id,
    author_id: ben.id,
    photo_path: path,
  });
  const eve = await newPerson('Eve');
  const attach = (person: TestPerson, row: object) => refusal(rows(person, 'checklist_comments').insert(row));
  expect(await attach(eve, { ...photo(), author_id: eve.id })).toBe('42501');
  expect(await attach(ben, photo(randomUUID()))).toBe('WK001');
  expect(await attach(ben, photo(first.id, `${id}/${second.id}/x.jpg`))).toBe('WK002');
  expect(await attach(ben, photo())).toBeNull();
  const remove = async (person: TestPerson) => {
    const removal = rows(person, 'checklist_comments').delete({ count: 'exact' });
    return (await removal.eq('item_id', first.id)).count;
  };
  expect([await remove(cleo), await remove(ada)]).toEqual([0, 1]);

  const rename = (person: TestPerson) => refusal(items(person).update({ title: 'Bag' }).eq('id', first.id));
  await write(items(ben).delete().eq('id', first.id).select());
  expect([await rename(ada), await rename(eve)]).toEqual(['WK001', '42501']);
  const { id: home } = await newHouse('Dan');
  expect(await refusal(items(ada).insert({ group_id: home, title: 'Bag' }))).toBe('42501');
});

test('a change of days away keeps those that are settled, in one go', async () => {
  const { id, ada, ben, cleo } = await house();
  const absences = rows(ben, 'absences');
  const open = {
    house_id: id,
    user_id: ben.id,
    created_by: ben.id,
    away_start: '2026-03-01',
    away_end: null,
  };
  const absence = await write(absences.insert(open).select().single());
  const change = (person: TestPerson, more: object = {}) =>
    refusal(
      ask(person, 'change_absence', {
        p_absence: absence.id,
        p_locked_through: '2026-03-10',
        p_user: ben.id,
        p_start: '2026-03-11',
        p_end: null,
        ...more,
      }),
    );
  const stored = async () =>
    (await write(rows(ada, 'absences').select('user_id, away_start, away_end').order('away_start'))).map(
      (row: { user_id: string; away_start: string; away_end: string | null }) => Object.values(row).join(' '),
    );
  expect([await change(cleo), await change(ben, { p_user: cleo.id })]).toEqual(['42501', '42501']);
  expect(await change(ben, { p_start: '2026-03-10' })).toBe('23514');

  const cleos = { ...open, user_id: cleo.id, created_by: ada.id };
  await write(rows(ada, 'absences').insert(cleos).select());
  const before = await stored();
  expect(await change(ada, { p_user: cleo.id })).toBe('23505');
  expect(await stored()).toEqual(before);

  expect([await change(ben), await change(ben)]).toEqual([null, null]);
  expect((await stored()).filter((row) => row.startsWith(ben.id))).toEqual([
    `${ben.id} 2026-03-01 2026-03-10`,
    `${ben.id} 2026-03-11 `,
  ]);
});
