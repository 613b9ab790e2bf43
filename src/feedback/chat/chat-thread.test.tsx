import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router, useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { WordedError } from '@/core/problems';
import { useSession } from '@/core/session/session-provider';
import { subscribeToast } from '@/ui/toasts';
import * as data from './chat-data';
import { ChatThread } from './chat-thread';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/inbox/unread-count', () => {
  const unread = { refresh: jest.fn() };
  return { useUnread: () => unread };
});
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('./chat-data', () => ({
  ...jest.requireActual('./chat-data'),
  fetchThread: jest.fn(),
  sendChatMessage: jest.fn(),
  threadOfMessage: jest.fn(),
  markThreadSeen: jest.fn(async () => {}),
  pickChatPhoto: jest.fn(),
  discardChatPhoto: jest.fn(),
  chatPhotoUrls: jest.fn(async () => new Map()),
}));

const { fetchThread, sendChatMessage, threadOfMessage, pickChatPhoto, markThreadSeen } = jest.mocked(data);

let toast: string | undefined;
subscribeToast((next) => {
  toast = next?.message;
});

const THREAD = '11111111-2222-4333-8444-555555555555';
const row = (id: string, author: 'user' | 'team', body: string) => ({
  id,
  thread_id: THREAD,
  author,
  body,
  attachment_paths: [],
  created_at: new Date().toISOString(),
});
const found = (messages: ReturnType<typeof row>[], last_team_at: string | null = null) => ({
  thread: {
    id: THREAD,
    kind: 'idea' as const,
    created_at: '',
    last_message_at: '',
    last_team_at,
    seen_at: null,
  },
  messages,
});

const field = () => screen.getByPlaceholderText('Type a message');
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

beforeEach(() => {
  jest.mocked(useSession).mockReturnValue({ session: { user: { id: 'ada' } } } as never);
  jest.mocked(useFocusEffect).mockImplementation((effect) => useEffect(effect, [effect]));
});

test('a new chat shows its message at once and goes on under the address that it gets', async () => {
  let answer = (_: { threadId: string; messageId: string }) => {};
  sendChatMessage.mockReturnValueOnce(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  fetchThread.mockResolvedValue(found([]));
  await render(<ChatThread threadId={null} newKind="idea" />);
  await fireEvent.changeText(field(), ' A darker theme ');
  await press('Send message');
  expect(screen.getByText('Sending…')).toBeTruthy();
  expect(field().props.value).toBe('');
  expect(sendChatMessage).toHaveBeenCalledWith(
    expect.objectContaining({ threadId: null, kind: 'idea', body: 'A darker theme' }),
  );

  await act(async () => answer({ threadId: THREAD, messageId: 'made 1' }));
  expect(router.setParams).toHaveBeenCalledWith({ id: THREAD, kind: undefined });
  // A load from before the message was stored doesn't take it away.
  expect(fetchThread).toHaveBeenCalledWith(THREAD);
  expect(screen.getByText('A darker theme')).toBeTruthy();
  expect(screen.queryByText('Sending…')).toBeNull();
});

test('a message that fails comes back in front of what was typed since, with its photo', async () => {
  let fail = (_: Error) => {};
  sendChatMessage.mockReturnValueOnce(
    new Promise((_, reject) => {
      fail = reject;
    }),
  );
  pickChatPhoto.mockResolvedValueOnce({ uri: 'file:///map.jpg', path: 'ada/map.jpg' });
  await render(<ChatThread threadId={null} newKind="bug" />);
  await press('Add a photo');
  await fireEvent.changeText(field(), 'Wrong street');
  await press('Send message');
  await fireEvent.changeText(field(), 'And another thing');
  await act(async () => fail(new WordedError('This chat isn’t available any more.')));
  expect(field().props.value).toBe('Wrong street\nAnd another thing');
  expect(screen.getByRole('button', { name: 'Remove photo' })).toBeTruthy();
  expect(toast).toBe('This chat isn’t available any more.');

  // Nobody knows whether it was stored: the same message goes out under the same id again.
  await fireEvent.changeText(field(), 'Wrong street');
  await press('Send message');
  const ids = sendChatMessage.mock.calls.slice(-2).map(([{ messageId }]) => messageId);
  expect(ids[1]).toBe(ids[0]);
});

test('an answer counts as seen once it is shown; somebody else’s chat is not there', async () => {
  fetchThread.mockResolvedValueOnce(found([row('1', 'team', 'Hello')], new Date().toISOString()));
  await render(<ChatThread threadId={THREAD} newKind="help" />);
  expect(screen.getByText('Hello')).toBeTruthy();
  expect(markThreadSeen).toHaveBeenCalledWith(THREAD);

  fetchThread.mockResolvedValueOnce(null);
  await render(<ChatThread threadId={THREAD} newKind="help" />);
  expect(screen.getByText('Not found')).toBeTruthy();
});

test('a first message that was changed after a lost answer goes on in the chat that had begun', async () => {
  sendChatMessage.mockRejectedValueOnce(new WordedError('No answer.'));
  const { unmount } = await render(<ChatThread threadId={null} newKind="idea" />);
  await fireEvent.changeText(field(), 'Dark');
  await press('Send message');
  const [{ messageId }] = sendChatMessage.mock.lastCall!;
  await unmount();

  threadOfMessage.mockResolvedValueOnce(THREAD);
  sendChatMessage.mockResolvedValueOnce({ threadId: THREAD, messageId: 'made 2' });
  fetchThread.mockResolvedValue(found([]));
  await render(<ChatThread threadId={null} newKind="idea" />);
  expect(field().props.value).toBe('Dark');
  await fireEvent.changeText(field(), 'Darker');
  await press('Send message');
  expect(threadOfMessage).toHaveBeenCalledWith(messageId);
  expect(sendChatMessage).toHaveBeenLastCalledWith(
    expect.objectContaining({ threadId: THREAD, body: 'Darker' }),
  );
});

test('a photo that arrives after the chat was closed is there when it opens again', async () => {
  let picked = (_: data.ChatPhoto) => {};
  pickChatPhoto.mockReturnValueOnce(
    new Promise((resolve) => {
      picked = resolve;
    }),
  );
  const { unmount } = await render(<ChatThread threadId={null} newKind="help" />);
  await press('Add a photo');
  await unmount();
  await act(async () => picked({ uri: 'file:///map.jpg', path: 'ada/map.jpg' }));
  await render(<ChatThread threadId={null} newKind="help" />);
  expect(screen.getByRole('button', { name: 'Remove photo' })).toBeTruthy();
});
