/*
 * Runs the change functions against a running backend, with the push function alone replaced by a
 * stub. Tests start from `sharedExpense`, sign the app in as Ada or Ben and mostly send calls
 * through `told`, which gives back the answer, the push events and the number of data-change
 * signals. `mockPushed` and `changes` are shared by the whole file, so `told` and `sharedExpense`
 * empty them; an event left over would be counted for the next call.
 */
import { randomUUID } from 'node:crypto';
import { waitFor } from '@testing-library/react-native';
import { supabase } from '@/core/backend/client';
import { onDataChanged } from '@/core/data/data-changed';
import { trailForSend } from '@/core/diagnostics/trail';
import { notifyHouse } from '@/core/push/notify';
import { signInApp } from '@/core/testing';
import { ask, newHouse, settle, spend } from '../../../local/household';
import { service } from '../../../local/testing';
import {
  applyExpenseChange,
  changeExpenseCategory,
  type ExpenseChange,
  requestExpenseChange,
  requestExpenseDelete,
  resolveExpenseRequest,
  setExpenseChangeMode,
  withdrawExpenseRequest,
} from './change-requests';

/** The events that went to the push function. */
const mockPushed: string[] = [];
// Jest moves this above the imports and lets the factory name an outer variable only because it
// starts with "mock". The array is touched when a request is made, and by then it exists.
jest.mock('@/core/backend/fetch', () => ({
  rilvaFetch: (...request: Parameters<typeof fetch>) => {
    if (String(request[0]).endsWith('/functions/v1/push')) {
      mockPushed.push(JSON.parse(String(request[1]!.body)).event);
      return Promise.resolve(Response.json({ ok: true }));
    }
    // `fetch` is looked up anew at each call, so a spy put on `globalThis.fetch` later on takes
    // effect here.
    return fetch(...request);
  },
}));

const changes = jest.fn();
beforeAll(() => void onDataChanged(changes));

/** What was announced by the way of a call: all that goes out before an event that comes after it. */
async function told<T>(call: Promise<T>) {
  const answer = await call;
  // Announcements are not awaited by the functions under test. This marker is sent after them, so
  // once it has arrived the earlier ones are taken to be there too.
  notifyHouse({ event: 'member.joined', id: randomUUID() });
  await waitFor(() => expect(mockPushed).toContain('member.joined'));
  // Empties the shared list and drops the marker: "edit.resolved", "expense.changed",
  // "member.joined" becomes the first two.
  const events = mockPushed.splice(0).slice(0, -1);
  return { answer, events, changes: changes.mock.calls.splice(0).length };
}

/** Ada's expense in a house of two; Ben has to ask. */
async function sharedExpense() {
  const { id: house, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const expense = await spend(ada, house, { [ben.id]: 1000 });
  // What the setup itself set off must not count for the test.
  mockPushed.splice(0);
  changes.mock.calls.splice(0);
  return { house, ada, ben, expense };
}
/**
 * Reads through the service client, so the result does not depend on who is signed in to the app.
 */
const columns = async (id: string) =>
  (
    await service()
      .from('expenses')
      .select('description, category, deleted_at')
      .eq('id', id)
      .single()
      .throwOnError()
  ).data;
const rename = (description: string) => ({ patch: { description } });

test('an owner changes an expense at once', async () => {
  const { ada, expense } = await sharedExpense();
  await signInApp(ada);
  // Two fields in one patch: the category has an event of its own, but the screens are told once.
  const change = { patch: { description: 'Dinner', category: 'eating_out' } };
  expect(await told(applyExpenseChange(expense, change))).toEqual({
    answer: expect.any(String),
    events: ['expense.changed', 'expense.category'],
    changes: 1,
  });
  expect(await columns(expense)).toMatchObject({ description: 'Dinner' });
  // The description is "Dinner" already and this proposal differs from the one before, so nothing
  // is applied, and the function returns before it announces anything.
  expect(await told(applyExpenseChange(expense, rename('Dinner')))).toEqual({
    answer: null,
    events: [],
    changes: 0,
  });
});

test('a change sent again after a lost answer is not taken for somebody else’s', async () => {
  const { ada, ben, expense } = await sharedExpense();
  await signInApp(ada);
  // What the form had seen when it was opened: 1000 cents, all of them Ben's.
  const base = { amount_cents: 1000, paid_by: ada.id, split_mode: 'selected', splits: { [ben.id]: 1000 } };
  const toCost = (amount: number) => ({
    patch: { amount },
    splits: [{ user_id: ben.id, amount }],
    base: base as ExpenseChange['base'],
  });
  const { answer } = await told(applyExpenseChange(expense, toCost(12)));
  // By now the expense costs 12 and the base still says 1000 cents, yet the same proposal is
  // recognised and answered with the id of the first.
  expect(await told(applyExpenseChange(expense, toCost(12)))).toMatchObject({ answer, changes: 1 });
  // Another amount on the same outdated base is no repeat, so it is refused.
  await expect(applyExpenseChange(expense, toCost(13))).rejects.toMatchObject({ code: 'WE020' });
  const { answer: renaming } = await told(applyExpenseChange(expense, rename('Dinner')));
  expect(await told(applyExpenseChange(expense, rename('Dinner')))).toMatchObject({ answer: renaming });
});

test('others ask, and an owner decides once', async () => {
  const { ada, ben, expense } = await sharedExpense();
  await signInApp(ben);
  const asked = await told(requestExpenseChange(expense, ben.id, rename('Dinner')));
  expect(asked).toMatchObject({ events: ['edit.requested'], changes: 1 });
  // Both requests are pending before either is decided, so the deletion below is approved on an
  // expense that has changed since it was asked for.
  const { answer: deletion } = await told(requestExpenseDelete(expense, ben.id));
  expect(await columns(expense)).toMatchObject({ description: 'Groceries', deleted_at: null });

  await signInApp(ada);
  const change = { id: asked.answer };
  expect(await told(resolveExpenseRequest(change, true))).toMatchObject({
    events: ['edit.resolved', 'expense.changed'],
    changes: 1,
  });
  // The opposite answer to a decided request changes nothing: it comes back as `already` with the
  // first decision, and nobody is told.
  expect(await told(resolveExpenseRequest(change, false))).toMatchObject({
    answer: { already: true, status: 'approved' },
    events: [],
    changes: 0,
  });
  expect(await columns(expense)).toMatchObject({ description: 'Dinner' });
  // An approved deletion announces the decision alone, without "expense.changed".
  expect(await told(resolveExpenseRequest({ id: deletion }, true))).toMatchObject({
    events: ['edit.resolved'],
  });
  expect((await columns(expense)).deleted_at).not.toBeNull();
});

test.each([false, true])(
  'a request from the same form takes the place of one whose answers got lost (decided: %s)',
  async (decided) => {
    const { ada, ben, expense } = await sharedExpense();
    await signInApp(ben);
    // The same object goes into both requests; it is what ties the second to the first.
    const form = {};
    const real = globalThis.fetch;
    const network = jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
      // The request does reach the backend, and only its answer is lost. That leaves a "Diner"
      // request of which the app knows no id.
      await real(...request);
      throw new TypeError('Failed to fetch');
    });
    await expect(requestExpenseChange(expense, ben.id, rename('Diner'), form)).rejects.toThrow();
    network.mockRestore();
    const pending = async () =>
      (await ada.client.from('expense_edits').select('id').match({ expense_id: expense, status: 'pending' }))
        .data;
    // Ada refuses the lost request through her own client, because the app stays signed in as Ben.
    // The next request then finds no pending one to replace.
    if (decided)
      await ask(ada, 'resolve_expense_edit', {
        p_edit: (await pending())![0]!.id,
        p_approve: false,
        p_seen: null,
      });
    const id = await requestExpenseChange(expense, ben.id, rename('Dinner'), form);
    // Either way one request is left, the new one: "Diner" was replaced or is no longer pending.
    expect(await pending()).toEqual([{ id }]);
  },
);

test('a request taken back takes its photo along', async () => {
  const { house, ben, expense } = await sharedExpense();
  await signInApp(ben);
  const path = `${house}/${randomUUID()}.jpg`;
  const photo = new Uint8Array([1]).buffer;
  await supabase.storage.from('receipts').upload(path, photo, { contentType: 'image/jpeg' });
  await withdrawExpenseRequest(
    await requestExpenseChange(expense, ben.id, { patch: { receipt_path: path } }),
  );
  // The job is started by hand, so that the file is looked for after the clearing has run.
  await service().functions.invoke('jobs', { body: { job: 'trash' } });
  expect((await service().storage.from('receipts').exists(path)).data).toBe(false);
});

test('each refusal is told in words, with its code', async () => {
  const { house, ada, ben, expense } = await sharedExpense();
  await signInApp(ben);
  const category = (name: string) => changeExpenseCategory(expense, name);
  await expect(applyExpenseChange(expense, rename('Dinner'))).rejects.toMatchObject({
    code: 'WE007',
    message: 'This is someone else’s expense, so a change has to go through them.',
  });
  await expect(setExpenseChangeMode(house, 'anyone')).rejects.toMatchObject({ code: 'WE010' });
  await expect(category('no such thing')).rejects.toMatchObject({ code: 'WE011' });
  await expect(resolveExpenseRequest({ id: randomUUID() }, true)).rejects.toMatchObject({ code: 'WE001' });
  // Four calls were refused, but only WE007 and WE010 are among the codes noted as walls; WE011
  // and WE001 leave no trace here, nor does the WE020 of an earlier test.
  const walls = trailForSend().filter(({ k }) => k === 'wall');
  expect(walls.map(({ m }) => m)).toEqual([
    'This is someone else’s expense, so a change has to go through them.',
    'Only an admin can change this.',
  ]);

  await signInApp(ada);
  expect(await told(setExpenseChangeMode(house, 'anyone'))).toMatchObject({ changes: 1 });
  await signInApp(ben);
  // The very change that was refused above goes through once the mode is "anyone".
  await applyExpenseChange(expense, rename('Dinner'));
  // Settling outranks the mode: after it even the category is fixed.
  await settle(ada, house);
  await expect(category('groceries')).rejects.toMatchObject({
    code: 'WE002',
    message: 'That expense has been settled, so it can no longer change.',
  });
});
