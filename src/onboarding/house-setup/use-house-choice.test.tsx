import { act, renderHook } from '@testing-library/react-native';
import type { PickedAddress } from '@/core/address';
import { useSession } from '@/core/session/session-provider';
import { useFlow } from '@/first-run/flow';
import { useHouseChoice } from './use-house-choice';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/first-run/flow', () => ({ ...jest.requireActual('@/first-run/flow'), useFlow: jest.fn() }));

test('the seats follow the count until the house is done', async () => {
  let goOn = () => {};
  const held = () =>
    new Promise<void>((resolve) => {
      goOn = resolve;
    });
  const effects = {
    createHouse: async ({ name }: { name: string }) => ({ id: 'home', name, features: null }),
    settleHouse: held,
    addSeat: async ({ name }: { name: string }) => ({ id: name, name }),
  };
  const refreshHouse = jest.fn(async () => {}).mockImplementationOnce(held);
  jest.mocked(useFlow).mockReturnValue({ mode: 'live', effects } as never);
  jest.mocked(useSession).mockReturnValue({ refreshHouse } as never);

  const address = { placeId: 'place' } as PickedAddress;
  const { result, rerender } = await renderHook(
    ({ headcount }: { headcount: number }) =>
      useHouseChoice({
        userId: 'me',
        plan: { address, name: 'Maple', headcount },
        onBuilt() {},
        onNone() {},
      }),
    { initialProps: { headcount: 2 } },
  );
  await act(async () => result.current.build());
  for (const headcount of [3, 4]) {
    await rerender({ headcount });
    await act(async () => goOn());
  }
  expect(result.current.built?.seats.map(({ name }) => name)).toEqual(['Seat 2', 'Seat 3', 'Seat 4']);
});
