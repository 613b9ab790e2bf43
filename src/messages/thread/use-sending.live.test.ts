/*
 * Runs `useSending` against a real backend and checks that a sent message shows exactly once,
 * whatever happens to its answer. Each test opens a new house and loads by hand, so the test
 * decides when stored messages reach the hook. Where timing or a lost answer matters, `fetch` is
 * wrapped so that the request still goes through.
 */
import { act, renderHook } from '@testing-library/react-native';
import { deleteComment, fetchGroupMessages } from '@/core/comments/comments';
import { onDataChanged } from '@/core/data/data-changed';
import { signInApp } from '@/core/testing';
import { newHouse } from '../../../local/household';
import type { TestPerson } from '../../../local/testing';
import { type Message, messageContext, replyFor } from './message-model';
import { useSending } from './use-sending';

async function openThread() {
  const { id: groupId, people } = await newHouse('Ada');
  const { id: authorId } = await signInApp(people[0] as TestPerson);
  // `renewed` never resolves, so the hook can't drop its own copy after a refresh. That a message
  // stands once then rests on comparing ids with what was loaded.
  const { result, rerender } = await renderHook(
    ({ loaded }: { loaded: Message[] }) =>
      useSending({ groupId, authorId, members: [], loaded, renewed: () => new Promise(() => {}) }),
    { initialProps: { loaded: [] as Message[] } },
  );
  return {
    load: async () => {
      const loaded = await fetchGroupMessages(groupId);
      await rerender({ loaded });
      return loaded;
    },
    reply: async (to: Message) => result.current.setReplyingTo(replyFor(to, messageContext([], authorId))),
    send: (text: string) => result.current.send(text),
    shown: () => result.current.messages.map(({ body }) => body),
  };
}

/** Messages get there; what then becomes of their answers, and of those to `asked`, is up to the test. */
function betweenArrivalAndAnswer(happens: () => Promise<void>, ...asked: string[]) {
  const real = globalThis.fetch;
  return jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    // The request goes out first: whatever `happens` does, the message is stored by then.
    const answer = await real(input, init);
    const method = init?.method ?? 'GET';
    // Awaited, so a rejection loses the answer and an open promise holds it back.
    if (['POST', ...asked].includes(method) && String(input).includes('/expense_comments')) await happens();
    return answer;
  });
}

test('a message changed after its answer got lost stands once; one that has been seen to arrive stays', async () => {
  const thread = await openThread();
  // Reading the comments fails as well, so the sender can't look up whether its message got there.
  const network = betweenArrivalAndAnswer(() => Promise.reject(new TypeError('Failed to fetch')), 'GET');
  await act(() => expect(thread.send('Hello')).rejects.toThrow());
  // A failed sending takes its copy out of the list, although "Hello" has been stored.
  expect(thread.shown()).toEqual([]);
  await act(() => expect(thread.send('Hello there')).rejects.toThrow());
  network.mockRestore();
  await thread.load();
  expect(thread.shown()).toEqual(['Hello there']);
  // The load in between has shown "Hello there" as arrived, so this one is sent beside it and
  // doesn't replace it.
  await act(() => thread.send('Milk?'));
  await thread.load();
  expect(thread.shown()).toEqual(['Hello there', 'Milk?']);
});

test('an answer to a message that has been deleted is refused, and the page loads anew', async () => {
  const thread = await openThread();
  await act(() => thread.send('Milk?'));
  const [milk] = (await thread.load()) as [Message];
  await act(() => thread.reply(milk));
  // Goes past the hook, which still holds the reply to this message.
  await deleteComment(milk.id);
  const news = jest.fn();
  const stop = onDataChanged(news);
  await act(() => expect(thread.send('Yes')).rejects.toThrow('That message has been deleted.'));
  stop();
  expect(news).toHaveBeenCalled();
});

test('a message that a load brings before its answer stands once', async () => {
  const thread = await openThread();
  const [arrival, answer] = [signal(), signal()];
  const network = betweenArrivalAndAnswer(() => {
    arrival.give();
    return answer.given;
  });
  // Kept outside `act`, which has to end when the message arrives, while the sending is still
  // waiting for its answer.
  let sending = Promise.resolve();
  await act(() => {
    sending = thread.send('Hello');
    return arrival.given;
  });
  expect(thread.shown()).toEqual(['Hello']);
  await thread.load();
  // The copy carries the id it is stored under, so it gives way to the loaded message even before
  // the answer is in.
  expect(thread.shown()).toEqual(['Hello']);
  answer.give();
  await act(() => sending);
  expect(thread.shown()).toEqual(['Hello']);
  network.mockRestore();
});

/**
 * A promise that is resolved from outside. The function given to `Promise` runs at once, so `give`
 * is already the real one when it is returned.
 */
function signal() {
  let give = () => {};
  const given = new Promise<void>((resolve) => {
    give = resolve;
  });
  return { give, given };
}
