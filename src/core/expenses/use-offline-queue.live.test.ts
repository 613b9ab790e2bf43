import { act, renderHook, waitFor } from '@testing-library/react-native';
import { dataChanged } from '@/core/data/data-changed';
import { thisMoment } from '@/core/data/focus-cache';
import { SessionProvider } from '@/core/session/session-provider';
import { atHome, comeBackToApp, signInApp, signOutApp } from '@/core/testing';
import { newHouse, today } from '../../../local/household';
import type { TestPerson } from '../../../local/testing';
import { findDuplicateExpenses } from './duplicates';
import { configureOfflineQueue, enqueueExpense, readQueue, sendBeforeLeaving } from './offline-queue';
import { fetchOpenExpensesAfter, fetchOpenPeriodFirst } from './open-period';
import { forgetMissing } from './sent-expenses';
import { useOfflineQueue } from './use-offline-queue';

const queue = (person: TestPerson, houseId: string, description: string) =>
  enqueueExpense({
    houseId,
    payerId: person.id,
    createdBy: person.id,
    description,
    amountCents: 100,
    expenseDate: today(),
    mode: 'equal',
    splits: new Map([[person.id, 100]]),
    notify: false,
    atomic: true,
  });

const stored = async (house: string) =>
  (await fetchOpenExpensesAfter(house, null)).map(({ description }) => description).sort();

test('queued expenses leave when the app starts, when it comes back, and after other writes', async () => {
  const { id: house, ada, ben } = await atHome();
  await queue(ada, house, 'Milk');
  await queue(ada, ben.id, 'Elsewhere');
  await queue(ben, house, 'Of Ben');
  const { result, unmount } = await renderHook(() => useOfflineQueue(house), { wrapper: SessionProvider });
  await waitFor(() =>
    expect(result.current.failed).toMatchObject([{ payload: { description: 'Elsewhere' } }]),
  );
  expect(await stored(house)).toEqual(['Milk']);

  await queue(ada, house, 'Tea');
  await act(async () => comeBackToApp());
  await waitFor(async () => expect(await stored(house)).toEqual(['Milk', 'Tea']));
  await queue(ada, house, 'Rice');
  await act(async () => dataChanged());
  await waitFor(async () => expect(await stored(house)).toEqual(['Milk', 'Rice', 'Tea']));
  await act(() => result.current.discard(result.current.failed[0]!.id));
  expect(result.current.failed).toEqual([]);

  await act(() => signOutApp());
  expect(await act(() => result.current.flush())).toEqual({ saved: 0, failed: 0 });
  expect(await readQueue()).toMatchObject([{ payload: { description: 'Of Ben' } }]);
  await unmount();
});

test('what has been sent shows, and is asked about as a duplicate, until a list holds it or knows it deleted', async () => {
  const { id: house, ada } = await atHome();
  const { result, rerender, unmount } = await renderHook(
    (shown: readonly { id: string }[]) => useOfflineQueue(house, shown),
    { initialProps: [], wrapper: SessionProvider },
  );
  const earlier = thisMoment();
  await queue(ada, house, 'Milk');
  // By a clock that is an hour ahead.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  await act(async () => comeBackToApp());
  await waitFor(() => expect(result.current.pending).toMatchObject([{ sentAt: expect.any(Number) }]));
  clock.mockRestore();

  const network = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  const again = { userId: ada.id, amountCents: 100, expenseDate: today() };
  expect(await findDuplicateExpenses(house, again)).toMatchObject([
    { onPhone: true, expense: { description: 'Milk' } },
  ]);
  network.mockRestore();

  const { expenses } = await fetchOpenPeriodFirst(house);
  await act(() => forgetMissing(ada.id, house, thisMoment(), expenses));
  await rerender(expenses);
  expect(result.current.pending).toEqual([]);

  await rerender([]);
  await act(() => forgetMissing(ada.id, house, earlier, []));
  expect(result.current.pending).toHaveLength(1);
  await act(() => forgetMissing(ada.id, null, thisMoment(), []));
  expect(result.current.pending).toEqual([]);
  await unmount();
});

test('nobody leaves a house before their last expense there has been sent', async () => {
  const { id: house, people } = await newHouse('Ada', 'Ben');
  const ada = await signInApp(people[0]);
  await queue(ada, house, 'Plumber');
  await sendBeforeLeaving(ada.id, house);
  expect(await stored(house)).toEqual(['Plumber']);

  configureOfflineQueue({ create: () => Promise.reject(new TypeError('Network request failed')) });
  await queue(ada, house, 'Paint');
  await expect(sendBeforeLeaving(ada.id, house)).rejects.toThrow('still waiting to be sent');
  await sendBeforeLeaving(ada.id, people[1].id);
});

test('what a list holds already does not stand beside it as waiting', async () => {
  const { id: house, ada } = await atHome();
  configureOfflineQueue({ create: () => Promise.reject(new TypeError('Network request failed')) });
  const { payload } = await queue(ada, house, 'Curtains');
  const { result, rerender, unmount } = await renderHook(
    (shown: readonly { id: string }[]) => useOfflineQueue(house, shown),
    { initialProps: [], wrapper: SessionProvider },
  );
  await waitFor(() => expect(result.current.pending).toHaveLength(1));
  await rerender([{ id: payload.id! }]);
  expect(result.current.pending).toEqual([]);
  await unmount();
});
