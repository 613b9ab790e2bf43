import { fetchGroup } from '@/core/groups/groups';
import { fetchGroupMembers } from '@/core/groups/members';
import { atHome } from '@/core/testing';
import { ask, refusal, spend } from '../../../local/household';
import { service } from '../../../local/testing';
import {
  deleteComment,
  fetchComments,
  fetchGroupMessage,
  fetchGroupMessages,
  postComment,
  restoreComment,
  setPinnedMessage,
} from './comments';
import { lastNudgeTo, nudgeErrorMessage, sendNudge } from './nudges';

test('a message is cut to its length, names whom it mentions, and can be pinned, deleted and brought back', async () => {
  const { id, ada, ben } = await atHome();
  const handle = `b${id.slice(0, 8)}`;
  await ask(ben, 'set_username', { p_username: handle });
  const members = await fetchGroupMembers(id);
  const post = (body: string, more: object = {}) =>
    postComment({ groupId: id, authorId: ada.id, body, members, ...more });

  const expenseId = await spend(ada, id, { [ben.id]: 500 });
  const comment = await post(` @${handle.toUpperCase()} see this `, { expenseId });
  expect(comment).toMatchObject({ body: `@${handle.toUpperCase()} see this`, mentions: [ben.id] });
  const long = await post(`${'x'.repeat(499)}😀 @${handle}`, { parentId: comment.id });
  expect(long).toMatchObject({ body: 'x'.repeat(499), mentions: [], parent_id: comment.id });

  expect((await fetchComments(expenseId)).map((row) => row.id)).toEqual([comment.id]);
  expect((await fetchGroupMessages(id)).map((row) => [row.id, row.expenses])).toEqual([
    [comment.id, { description: 'Groceries' }],
    [long.id, null],
  ]);
  expect((await fetchGroupMessages(id, { limit: 1 })).map((row) => row.id)).toEqual([long.id]);

  await setPinnedMessage(id, long.id);
  expect((await fetchGroup(id))?.pinned_message_id).toBe(long.id);
  await setPinnedMessage(id, null);
  expect((await fetchGroup(id))?.pinned_message_id).toBeNull();

  await deleteComment(comment.id);
  expect(await fetchGroupMessage(comment.id)).toBeNull();
  expect(await fetchGroupMessage(long.id)).toMatchObject({ parent_deleted: true });
  await expect(post('Late', { parentId: comment.id })).rejects.toMatchObject({
    code: 'WD001',
    message: 'That message has been deleted.',
  });
  await expect(setPinnedMessage(id, comment.id)).rejects.toMatchObject({
    code: 'WP002',
    message: 'That message has been deleted.',
  });
  await restoreComment(comment.id);
  expect(await fetchComments(expenseId)).toHaveLength(1);
});

test('a long thread gives its newest 200 messages, the oldest of them first', async () => {
  const { id, ada } = await atHome();
  const rows = Array.from({ length: 250 }, (_, index) => ({
    house_id: id,
    author_id: ada.id,
    body: String(index),
    created_at: new Date(Date.now() - (250 - index) * 1000).toISOString(),
  }));
  await service().from('expense_comments').insert(rows).throwOnError();
  const bodies = (await fetchGroupMessages(id)).map(({ body }) => Number(body));
  expect([bodies.length, bodies[0], bodies.at(-1)]).toEqual([200, 50, 249]);
});

test('who owes is reminded once a day', async () => {
  const { id, ada, ben } = await atHome();
  expect(await refusal(sendNudge(id, ben.id))).toBe('WN002');
  expect(await lastNudgeTo(id, ben.id)).toBeNull();
  await spend(ada, id, { [ben.id]: 500 });
  await sendNudge(id, ben.id);
  expect(await lastNudgeTo(id, ben.id)).toEqual(expect.any(String));
  expect(await sendNudge(id, ben.id).catch(nudgeErrorMessage)).toBe(
    'You already reminded them today. Once a day is enough.',
  );
});
