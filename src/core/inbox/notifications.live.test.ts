/*
 * Walks through one inbox against the backend: listing, counting, and marking as read singly, up
 * to a moment and by page. It is a single sequence, in which each expectation builds on the rows
 * and reading times left by the steps before.
 */
import { newAppUser } from '@/core/testing';
import { newPerson, service } from '../../../local/testing';
import {
  fetchNotifications,
  fetchUnreadCount,
  isUnread,
  markAllRead,
  markPageRead,
  markRead,
} from './notifications';

test('everybody reads their own notifications, and the first time of reading stays', async () => {
  const ben = await newPerson('Ben');
  const ada = await newAppUser('Ada');
  // The minute sets the order of the rows and has to be one digit, as it follows a fixed 0.
  const row = (user_id: string, title: string, minute: number) => ({
    user_id,
    kind: 'expenses',
    title,
    body: '',
    created_at: `2026-05-01T10:0${minute}:00Z`,
  });
  await service()
    .from('notifications')
    .insert([row(ada.id, 'Old', 0), row(ada.id, 'New', 1), row(ben.id, 'For Ben', 2)])
    .throwOnError();

  const [newer, older] = await fetchNotifications();
  expect([newer?.title, older?.title, await fetchUnreadCount()]).toEqual(['New', 'Old', 2]);
  await markRead(older!.id);
  const readAt = (await fetchNotifications())[1]!.read_at;
  await markRead(older!.id);
  // Reaches only up to the older row's time, so 'New', a minute later, stays unread and the count
  // is 1.
  await markAllRead(older!.created_at);
  expect(await fetchUnreadCount()).toBe(1);
  await markAllRead(newer!.created_at);
  const after = await fetchNotifications();
  expect([after.some(isUnread), after[1]!.read_at, await fetchUnreadCount()]).toEqual([false, readAt, 0]);
  await service()
    .from('notifications')
    .insert(row(ada.id, 'Overlooked', 0))
    .throwOnError();
  // A limit of 1 would end at 'New', yet the older unread row is listed as well.
  expect((await fetchNotifications(1)).map(({ title }) => title)).toEqual(['New', 'Overlooked']);
  const path = '/trip/1?tab=comms';
  await service()
    .from('notifications')
    .insert([{ ...row(ada.id, 'Talk', 0), path }, row(ada.id, 'Rent', 2)])
    .throwOnError();
  // Only 'Talk' carries this path; 'Rent' and 'Overlooked' have none and stay unread.
  await markPageRead(path);
  expect((await fetchNotifications()).filter(isUnread).map(({ title }) => title)).toEqual([
    'Rent',
    'Overlooked',
  ]);
  // No filter on the user, and still Ben gets his one row and none of Ada's five.
  const { data } = await ben.client.from('notifications').select('read_at');
  expect(data).toEqual([{ read_at: null }]);
});
