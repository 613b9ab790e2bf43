import { randomUUID } from 'node:crypto';
import { newAppUser, signInApp } from '@/core/testing';
import { newPerson, service } from '../../../local/testing';
import { fetchThread, fetchThreads, markThreadSeen, sendChatMessage } from './chat-data';

const send = (body: string, threadId: string | null = null) =>
  sendChatMessage({ messageId: randomUUID(), threadId, kind: 'help', body, photos: [] });

test('chats are listed by their latest message, and nobody reads or continues another’s', async () => {
  await newAppUser('Ada');
  expect(await fetchThreads()).toEqual([]);
  const first = await send('One');
  const second = await send('Two');
  await send('Three', first.threadId);
  const listed = await fetchThreads();
  expect(listed.map(({ id, last }) => [id, last?.body])).toEqual([
    [first.threadId, 'Three'],
    [second.threadId, 'Two'],
  ]);
  const found = await fetchThread(first.threadId);
  expect(found?.messages.map(({ body, author }) => [body, author])).toEqual([
    ['One', 'user'],
    ['Three', 'user'],
  ]);
  await markThreadSeen(first.threadId);
  expect((await fetchThread(first.threadId))?.thread.seen_at).not.toBeNull();

  await signInApp(await newPerson('Ben'));
  expect(await fetchThread(first.threadId)).toBeNull();
  await expect(send('Mine now', first.threadId)).rejects.toThrow('This chat isn’t available any more.');
  await expect(send('x'.repeat(4001))).rejects.toThrow('Messages can be up to 4000 characters.');
});

test('a very long chat shows its newest messages too', async () => {
  await newAppUser('Ada');
  const { threadId } = await send('First');
  const rows = Array.from({ length: 1000 }, (_, index) => ({
    id: randomUUID(),
    thread_id: threadId,
    author: 'team',
    body: String(index),
    created_at: new Date(Date.now() + index).toISOString(),
  }));
  await service().from('support_messages').insert(rows).throwOnError();
  const found = await fetchThread(threadId);
  expect([found?.messages.length, found?.messages.at(-1)?.body]).toEqual([1001, '999']);
});
