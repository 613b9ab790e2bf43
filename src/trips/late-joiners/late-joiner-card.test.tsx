/*
 * Presses the buttons of the late joiner card as its offer moves from one person to the next. The
 * module that talks to the backend is mocked, so the number of `addLateJoiner` calls tells which
 * presses counted. Timers are faked because a press only counts once the offer has stood for a
 * moment.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { addLateJoiner } from './late-join-data';
import { LateJoinerCard } from './late-joiner-card';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('./late-join-data', () => ({ addLateJoiner: jest.fn() }));

const member = (user_id: string, joined_at: string) => ({
  user_id,
  joined_at,
  left_at: null,
  short_name: user_id,
  profile: { name: user_id },
});
const members = [member('Mia', '2026-01-01'), member('Jack', '2026-01-02'), member('Tom', '2026-01-09')];
/**
 * An empty list of expenses still counts as known; null would keep the card from drawing at all.
 */
const page = {
  trip: { id: 'trip', created_by: 'Mia' },
  me: 'Mia',
  members,
  active: members,
  expenses: [],
  onAdded: async () => {},
} as never as Parameters<typeof LateJoinerCard>[0];
const offers = (...late: object[]) => (
  <LateJoinerCard
    {...page}
    lateJoins={
      {
        data: { asked: [], joiners: late.map((member) => ({ member, expenseIds: ['dinner'] })) },
        renewed: async () => {},
      } as never
    }
  />
);

test('a press meant for what stood there adds nobody, and who was asked about is offered again', async () => {
  jest.useFakeTimers();
  // Nobody asked and nothing refused: no message follows, and Jack is not put away, which the last
  // check relies on.
  jest.mocked(addLateJoiner).mockResolvedValue({ added: 1, asked: [], not_allowed: 0 });
  const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
  const [, jack, tom] = members;
  await render(offers(jack!, tom!));
  await press('Add Jack');
  expect(addLateJoiner).not.toHaveBeenCalled();
  // Once this time has passed, the same press goes through.
  await act(() => jest.advanceTimersByTime(300));
  await press('Add Jack');
  expect(addLateJoiner).toHaveBeenCalledTimes(1);
  // The next one stands in the same place.
  await screen.rerender(offers(tom!));
  await press('Add Tom');
  expect(addLateJoiner).toHaveBeenCalledTimes(1);
  // Whoever was asked may leave without an answer.
  await screen.rerender(offers(jack!));
  expect(screen.getByRole('button', { name: 'Add Jack' })).toBeVisible();
});
