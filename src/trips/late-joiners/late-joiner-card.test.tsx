import { fireEvent, render, screen } from '@testing-library/react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { addLateJoiner, type LateJoin } from './late-join-data';
import { LateJoinerCard } from './late-joiner-card';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/data/use-focus-data', () => ({ useFocusData: jest.fn() }));
jest.mock('./late-join-data', () => ({ addLateJoiner: jest.fn() }));

const member = (user_id: string, joined_at: string) => ({
  user_id,
  joined_at,
  left_at: null,
  short_name: user_id,
  profile: { name: user_id },
});
const members = [member('Mia', '2026-01-01'), member('Jack', '2026-01-02'), member('Tom', '2026-01-09')];
const dinner = {
  id: 'dinner',
  amount: 10,
  split_mode: 'equal',
  settlement_id: null,
  expense_splits: [
    { user_id: 'Mia', amount: 5 },
    { user_id: 'Jack', amount: 5 },
  ],
};
const page = {
  trip: { id: 'trip', created_by: 'Mia' },
  me: 'Mia',
  members,
  active: members,
  expenses: [],
  onAdded: async () => {},
} as never as Parameters<typeof LateJoinerCard>[0];

test('a late joiner is offered again when whoever was asked has left without an answer', async () => {
  const asked: LateJoin = {
    expense_id: 'dinner',
    user_id: 'Tom',
    approver: 'Jack',
    asked_by: 'Mia',
    declined: false,
  };
  const waiting = (rows: LateJoin[]) =>
    jest
      .mocked(useFocusData)
      .mockReturnValue({ data: { asked: rows, open: [dinner] }, renewed: async () => {} } as never);
  const offer = () => screen.queryByRole('button', { name: 'Add Tom' });

  waiting([]);
  jest.mocked(addLateJoiner).mockResolvedValue({ added: 0, asked: ['Jack'], not_allowed: 0 });
  await render(<LateJoinerCard {...page} />);
  await fireEvent.press(offer()!);
  for (const declined of [false, true]) {
    waiting([{ ...asked, declined }]);
    await screen.rerender(<LateJoinerCard {...page} />);
    expect(offer()).toBeNull();
  }
  waiting([]);
  await screen.rerender(<LateJoinerCard {...page} />);
  expect(offer()).toBeVisible();
});
