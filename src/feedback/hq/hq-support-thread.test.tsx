/*
 * Renders the staff's conversation screen against a mocked session and service, and checks replies
 * that fail, the photo view, a deleted account and a user who isn't staff. The setup before each
 * test gives a staff session, a successful load and numbered request ids; a test then overrides
 * only what it is about. The numbers make it visible which tries share a request.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { useSession } from '@/core/session/session-provider';
import * as service from './hq-service';
import { HqSupportThread } from './hq-support-thread';
import type { HqThread } from './hq-words';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
// The real service module is loaded below and imports this client. An empty object is enough as
// long as no service call left unmocked is run.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
// The rest of the module stays real, above all `HqError`, whose `notFound` getter works from the
// status the tests pass in.
jest.mock('./hq-service', () => ({
  ...jest.requireActual('./hq-service'),
  fetchHqThread: jest.fn(),
  sendHqReply: jest.fn(),
  newHqRequestId: jest.fn(),
}));

const { fetchHqThread, sendHqReply, newHqRequestId, HqError } = jest.mocked(service);

const THREAD = '11111111-2222-4333-8444-555555555555';
const thread: HqThread = {
  id: THREAD,
  kind: 'bug',
  person: { id: 'ada', name: 'Ada', username: 'ada_l', avatar_url: null },
  deleted: false,
  waiting: true,
  done_at: null,
  old_feedback: false,
  last: null,
  last_message_at: '2026-03-05T10:00:00Z',
};

/**
 * A function, so that each use finds the field as it is after the latest render.
 */
const field = () => screen.getByPlaceholderText('Reply as Hovi');
const send = () => fireEvent.press(screen.getByRole('button', { name: 'Send message' }));
const as = (isAppAdmin: boolean) =>
  jest.mocked(useSession).mockReturnValue({ session: {}, isAppAdmin, loading: false } as never);

beforeEach(() => {
  // Clears the recorded calls but not the implementations, so the session, the load and the ids
  // are given theirs anew below.
  jest.clearAllMocks();
  as(true);
  // Treats the screen as focused once mounted. With the callback as the dependency, the effect
  // runs again when a new callback is passed, as a focused screen would do.
  jest.mocked(useFocusEffect).mockImplementation((effect) => useEffect(effect, [effect]));
  fetchHqThread.mockResolvedValue({ thread, messages: [], photos: {} });
  let made = 0;
  newHqRequestId.mockImplementation(() => `request ${++made}`);
});

test('a reply keeps its request through its tries; another text is another reply', async () => {
  sendHqReply.mockRejectedValue(new HqError('No network', null));
  await render(<HqSupportThread threadId={THREAD} />);
  await fireEvent.changeText(field(), 'On its way');
  await send();
  // The failed text is back in the field, which is what lets the next press send the same reply
  // again.
  expect(field().props.value).toBe('On its way');
  await send();
  await fireEvent.changeText(field(), 'On its way, nearly');
  await send();
  // Three presses, two requests: the second press repeats the unchanged text under "request 1",
  // and the edit before the third brings "request 2".
  expect(sendHqReply.mock.calls.map(([, text, request]) => [text, request])).toEqual([
    ['On its way', 'request 1'],
    ['On its way', 'request 1'],
    ['On its way, nearly', 'request 2'],
  ]);
});

test('a press shows the whole of a photo', async () => {
  const message = {
    id: 'm',
    author: 'user',
    body: 'Look',
    attachment_paths: ['a.jpg'],
    created_at: '2026-03-05T10:00:00Z',
  };
  // Keyed by the path in `attachment_paths`, the way the service's answer links a message to its
  // photo addresses.
  const photos = { 'a.jpg': 'https://photos.example/a.jpg' };
  fetchHqThread.mockResolvedValue({ thread, messages: [message], photos } as never);
  await render(<HqSupportThread threadId={THREAD} />);
  await fireEvent.press(await screen.findByRole('button', { name: 'Open photo' }));
  expect(screen.getAllByLabelText('Close')).toHaveLength(2); // the photo's, and the chat's
});

test('nothing more can be sent to somebody who has just deleted their account', async () => {
  await render(<HqSupportThread threadId={THREAD} />);
  // 409 isn't one of the statuses that `notFound` covers, so this failure alone doesn't stand for
  // a missing thread.
  sendHqReply.mockRejectedValueOnce(new HqError('Gone', 409));
  // Set after the first render, so the screen starts with a live account and learns of the
  // deletion from a later load.
  fetchHqThread.mockResolvedValue({ thread: { ...thread, deleted: true }, messages: [], photos: {} });
  await fireEvent.changeText(field(), 'Hello');
  await send();
  expect(screen.getByText('This person deleted their account. Nothing more can be sent.')).toBeTruthy();
  expect(screen.queryByPlaceholderText('Reply as Hovi')).toBeNull();
});

test('there is nothing for anybody else, and nothing is asked', async () => {
  // The session has finished loading, so the answer is a firm no and not the null that would show
  // a skeleton.
  as(false);
  await render(<HqSupportThread threadId={THREAD} />);
  expect(screen.getByText('Not found')).toBeTruthy();
  expect(fetchHqThread).not.toHaveBeenCalled();
});
