import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { SessionProvider } from '@/core/session/session-provider';
import { signInApp, signOutApp } from '@/core/testing';
import { newHouse, today } from '../../../local/household';
import type { TestPerson } from '../../../local/testing';
import { enqueueExpense, readQueue } from './offline-queue';
import { fetchOpenExpensesFrom } from './open-period';
import { useOfflineQueue } from './use-offline-queue';

test('queued expenses leave when the app starts and when it comes back', async () => {
  const { id: house, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people as [TestPerson, TestPerson];
  const queue = (person: TestPerson, description: string, houseId = house) =>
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
  const stored = async () =>
    (await fetchOpenExpensesFrom(house, 0)).map(({ description }) => description).sort();

  await signInApp(ada);
  await queue(ada, 'Milk');
  await queue(ada, 'Elsewhere', ben.id);
  await queue(ben, 'Of Ben');
  const { result, unmount } = await renderHook(() => useOfflineQueue(house), { wrapper: SessionProvider });
  await waitFor(() =>
    expect(result.current.failed).toMatchObject([{ payload: { description: 'Elsewhere' } }]),
  );
  expect(await stored()).toEqual(['Milk']);

  await queue(ada, 'Tea');
  await act(async () => {
    for (const [, listener] of jest.mocked(AppState.addEventListener).mock.calls) listener('active');
  });
  await waitFor(async () => expect(await stored()).toEqual(['Milk', 'Tea']));
  await act(() => result.current.discard(result.current.failed[0]!.id));
  expect(result.current.failed).toEqual([]);

  await act(() => signOutApp());
  expect(await act(() => result.current.flush())).toEqual({ saved: 0, failed: 0 });
  expect(await readQueue()).toMatchObject([{ payload: { description: 'Of Ben' } }]);
  await unmount();
});
