/*
 * Runs database rule checks as signed-in people, each through their own client, and compares the
 * error code or rows that come back. Both tests start from the same kind of settled house. The
 * first has a stranger and a departed member try reads, function calls and direct writes, then
 * compares the settlements with an earlier snapshot. The second keeps everyone in the house and
 * checks that one member cannot touch another's rows, or write money tables directly, while an
 * admin can moderate.
 */
import { randomUUID } from 'node:crypto';
import {
  ask,
  expenseArgs,
  mark,
  refusal,
  settledHouse,
  settlements,
  spend,
  today,
} from '../../local/household';
import { newPerson, type TestPerson } from '../../local/testing';

test('strangers and who left read nothing but their own payments, and change nothing', async () => {
  const { id, ada, ben, cleo, settlement, bens, cleos } = await settledHouse();
  const open = await spend(ada, id, { [ada.id]: 500 });
  const stranger = await newPerson('Stranger');
  const { data: comment } = await ada.client
    .from('expense_comments')
    .insert({ house_id: id, author_id: ada.id, body: 'Hello' })
    .select('id')
    .single();
  const { data: absence } = await ada.client
    .from('absences')
    .insert({ house_id: id, user_id: ada.id, away_start: today(), away_end: null, created_by: ada.id })
    .select('id')
    .single();
  // Cleo proposes this edit while she still belongs to the house. Once she has left, a similar
  // insert is refused with WE005, so this must run before leave_house.
  const { data: edit } = await cleo.client
    .from('expense_edits')
    .insert({ expense_id: open, edited_by: cleo.id, status: 'pending', proposal: { delete: true } })
    .select('id')
    .single();
  await mark(cleo, cleos, 'paid');
  await ask(cleo, 'leave_house', { p_house: id });

  // Taken after Cleo's payment mark and departure, so those changes are already in the snapshot
  // and only the outsiders' attempts could make the final comparison differ.
  const before = await settlements(ada, id);
  for (const outsider of [stranger, cleo]) {
    for (const table of [
      'expenses expense_splits expense_items expense_edits expense_history expense_resplits expense_comments',
      'late_joins absences nudges settlements settlement_transfers settlement_reopens',
    ].flatMap((names) => names.split(' '))) {
      // Row filtering hides rows without raising an error, so a blocked read shows up as an empty
      // list with a null error.
      const { data, error } = await outsider.client.from(table).select('*');
      // Leaving does not take away Cleo's view of her own transfer. toMatchObject is strict about
      // array length, so she must get exactly one row here, and an empty list from the other
      // tables.
      const own = outsider === cleo && table === 'settlement_transfers' ? [{ id: cleos.id }] : [];
      expect([table, data, error]).toMatchObject([table, own, null]);
    }
    // Each row holds the expected code, the function and its arguments. The ids belong to rows
    // created above, so a refusal is not just a lookup that found nothing. The list is built
    // inside the loop because create_expense uses the current outsider's id.
    const calls: [string, string, object][] = [
      ['42501', 'group_balances', { p_group: id }],
      ['42501', 'open_period_summary', { p_house_id: id }],
      ['WE005', 'create_expense', expenseArgs(id, outsider.id, { [outsider.id]: 500 })],
      ['WE005', 'apply_expense_change', { p_expense: open, p_proposal: { patch: {} } }],
      ['WE005', 'change_expense_category', { p_expense: open, p_category: 'rent' }],
      ['WE005', 'resolve_expense_edit', { p_edit: edit!.id, p_approve: true }],
      ['WE005', 'soft_delete_expenses', { p_ids: [open] }],
      ['WE005', 'restore_expenses', { p_ids: [open] }],
      ['WE005', 'add_late_joiner', { p_group: id, p_joiner: ben.id, p_expenses: [open] }],
      ['WE005', 'answer_late_join', { p_group: id, p_joiner: ben.id, p_approve: true }],
      ['WE005', 'resplit_by_days', { p_expense_ids: [open], p_subject: ada.id }],
      ['42501', 'soft_delete_comment', { p_comment: comment!.id }],
      ['42501', 'restore_comment', { p_comment: comment!.id }],
      ['42501', 'nudge', { p_group: id, p_to: ben.id }],
      ['42501', 'cut_settlement', { p_group: id, p_end: today(), p_transfers: [] }],
      ['42501', 'close_settlement_if_ready', { p_settlement: settlement.id }],
      ['42501', 'reopen_settlement', { p_settlement: settlement.id }],
      ['42501', 'transfer_iou_options', { p_settlement: settlement.id }],
      ['42501', 'move_transfer_to_iou', { p_transfer: bens.id, p_now_cents: null, p_today: today() }],
      ['42501', 'end_transfer_iou', { p_transfer: bens.id }],
      ['42501', 'nudge_transfer', { p_transfer: bens.id }],
    ];
    for (const [code, name, args] of calls) {
      // Pairing the name with the code makes a failed comparison show which function answered
      // differently.
      expect([name, await refusal(ask(outsider, name, args))]).toEqual([name, code]);
    }
    const insert = (table: string, row: object) => refusal(outsider.client.from(table).insert(row));
    // Outsiders sign these rows with their own id, so the refusals come from not belonging to the
    // house rather than from posing as someone else.
    const me = outsider.id;
    expect(await insert('expense_comments', { house_id: id, author_id: me, body: 'Hi' })).toBe('42501');
    expect(await insert('expense_splits', { expense_id: open, user_id: me, amount: 1 })).toBe('42501');
    expect(await insert('expense_items', { expense_id: open, price: 1 })).toBe('42501');
    expect(
      await insert('expense_edits', { expense_id: open, edited_by: me, proposal: { delete: true } }),
    ).toBe('WE005');
    const away = { house_id: id, user_id: me, away_start: today(), created_by: me };
    expect(await insert('absences', away)).toBe('42501');
    expect((await mark(outsider, bens, 'received')).data).toBeNull();
    // A delete that matches no visible row succeeds quietly, so there is no code to check.
    // Chaining select returns the deleted rows, and an empty list shows that none went.
    const removed = await outsider.client.from('absences').delete().eq('id', absence!.id).select();
    expect(removed.data).toEqual([]);
  }
  expect(await settlements(ada, id)).toEqual(before);
});

test('members write only what is theirs', async () => {
  const { id, ada, ben, cleo, expense, bens } = await settledHouse();
  const comment = { house_id: id, author_id: ben.id, body: 'Hello', mentions: [ada.id, randomUUID()] };
  const { data: posted } = await ben.client.from('expense_comments').insert(comment).select().single();
  // Two ids were sent, Ada's and a random one that matches nobody; only Ada's is stored.
  expect(posted.mentions).toEqual([ada.id]);
  const absence = { house_id: id, user_id: ben.id, away_start: today(), away_end: null, created_by: ben.id };
  expect(await refusal(ben.client.from('absences').insert(absence))).toBeNull();
  // Repeating the same open-ended absence hits a unique constraint: 23505 is PostgreSQL's unique
  // violation.
  expect(await refusal(ben.client.from('absences').insert(absence))).toBe('23505');

  const comments = cleo.client.from('expense_comments');
  const absences = cleo.client.from('absences');
  // Supabase queries are sent only when awaited, so building this list sends nothing and the loop
  // below runs them one by one. Cleo is a member here, so her updates and deletes must raise a
  // code instead of quietly matching nothing. The WD001 row carries her own author id, which
  // leaves the random parent id as the reason for refusal.
  const tries: [string, PromiseLike<{ error: { code: string } | null }>][] = [
    ['42501', comments.insert({ ...comment, author_id: ben.id })],
    ['42501', comments.update({ body: 'No' }).eq('id', posted.id)],
    ['42501', comments.delete().eq('id', posted.id)],
    ['WD001', comments.insert({ ...comment, author_id: cleo.id, parent_id: randomUUID() })],
    ['42501', absences.insert({ ...absence, created_by: cleo.id })],
    ['42501', absences.update({ away_end: today(1) }).eq('user_id', ben.id)],
    ['42501', absences.delete().eq('user_id', ben.id)],
    ['42501', cleo.client.from('expenses').update({ amount: 1 }).eq('id', expense)],
    ['42501', cleo.client.from('expenses').delete().eq('id', expense)],
    ['42501', cleo.client.from('expense_splits').update({ amount: 1 }).eq('expense_id', expense)],
    ['42501', cleo.client.from('expense_splits').delete().eq('expense_id', expense)],
    ['42501', cleo.client.from('expense_items').delete().eq('expense_id', expense)],
    ['42501', cleo.client.from('expense_edits').update({ status: 'approved' }).eq('expense_id', expense)],
    ['42501', cleo.client.from('expense_history').insert({ expense_id: expense, kind: 'edit' })],
    ['42501', cleo.client.from('settlements').update({ status: 'closed' }).eq('house_id', id)],
    ['42501', cleo.client.from('settlement_transfers').delete().eq('id', bens.id)],
    ['42501', cleo.client.from('nudges').insert({ house_id: id, from_user: cleo.id, to_user: ben.id })],
  ];
  // Several rows target the same table, so the position identifies a failure: place 3, for
  // example, must give [3, 'WD001'].
  for (const [place, [code, attempt]] of tries.entries()) {
    expect([place, await refusal(attempt)]).toEqual([place, code]);
  }
  const remove = (person: TestPerson) => ask(person, 'soft_delete_comment', { p_comment: posted.id });
  const restore = (person: TestPerson) => ask(person, 'restore_comment', { p_comment: posted.id });
  expect(await refusal(remove(cleo))).toBe('42501');
  expect(await refusal(remove(ada))).toBeNull(); // an admin may
  // Ben wrote the comment, yet he cannot bring it back after Ada removed it. The order matters,
  // since each restore acts on the deletion just before it.
  expect(await refusal(restore(ben))).toBe('42501');
  expect(await refusal(restore(ada))).toBeNull();
  expect(await refusal(ada.client.from('absences').delete().eq('user_id', ben.id))).toBeNull();
  // The delete above would also report no error if it matched nothing, so Ben's empty list is the
  // proof that Ada removed his absence.
  expect((await ben.client.from('absences').select('id')).data).toEqual([]);
});
