/*
 * Renders the feed's money rows, and the hook that follows the shared expense filter, and looks
 * them up by role, label, text and style. The expense tests go through `renderFeed`, which draws
 * the rows for the viewer `bo` and hands back the press mock. The activity tests draw the one
 * sample item, or a copy with fields changed. The last test writes to filter state that lives
 * outside React, so it clears the filter before it ends.
 */
import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { Text, View } from 'react-native';
import type { ActivityItem } from '@/money/activity-item';
import { clearFilters, setExpenseFilter } from '@/money/expense-view';
import type { ExpenseRecord } from '@/money/records';
import { ActivityItemCell, ActivityItemRow, ExpenseFeedCell, type FeedSelection, useExpenseFilter } from '.';

/**
 * The id doubles as the description, so one word both finds a row and names the id its press
 * should report. `fields` is spread last and wins over the defaults.
 */
const expense = (id: string, fields: Partial<ExpenseRecord> = {}): ExpenseRecord => ({
  id,
  house_id: 'h',
  paid_by: 'bo',
  created_by: 'bo',
  description: id,
  amount: 12.5,
  expense_date: '2020-03-05',
  category: 'groceries',
  split_mode: 'equal',
  settlement_id: null,
  created_at: '2020-03-05T10:00:00Z',
  ...fields,
});

/**
 * Amounts here are in cents, so -500 reads as five dollars, while an expense record holds 12.5 for
 * $12.50. The second fact has no icon on purpose: the row is expected to leave it out.
 */
const iou: ActivityItem = {
  key: 'i',
  badge: { icon: 'swap-horizontal-outline', label: 'IOU' },
  title: 'taxi',
  meta: [
    { icon: 'calendar-outline', label: 'On', text: '5 Mar' },
    { label: 'Hidden', text: 'no icon' },
  ],
  amount: { cents: -500, currency: 'AUD', signed: true, tone: 'negative' },
  dimmed: false,
  separator: 'hairline',
};

/** Letters on a face are for the eye alone. */
const drawn = { includeHiddenElements: true };

async function renderFeed(rows: ExpenseRecord[], selection?: FeedSelection) {
  const pressed = jest.fn();
  await render(
    <View>
      {rows.map((row) => (
        <ExpenseFeedCell
          key={row.id}
          row={{ expense: row, separator: null }}
          currency="AUD"
          me="bo"
          nameOf={() => 'Bo'}
          onPress={pressed}
          selection={selection}
        />
      ))}
    </View>,
  );
  return pressed;
}

// The payer is spoken as "You" since `paid_by` and `me` are both `bo`, although `nameOf` would
// answer "Bo".
test('an expense is one button that says everything and shows it on two lines', async () => {
  const pressed = await renderFeed([expense('Milk')]);
  const row = screen.getByRole('button', { name: 'Milk, paid by You, 5 Mar 2020, split equally, $12.50' });
  expect(within(row).getByText('5 Mar 2020 · Equal')).toBeTruthy();
  expect(within(row).getByText('B', drawn)).toBeTruthy();
  await fireEvent.press(row);
  expect(pressed).toHaveBeenCalledWith('Milk');
});

test('choosing expenses ticks rows, all but those that may not be chosen', async () => {
  const rows = [expense('Milk'), expense('Bread'), expense('Rent')];
  const pressed = await renderFeed(rows, {
    selectedIds: new Set(['Bread']),
    unselectableIds: new Set(['Rent']),
  });
  // `??` passes on only from null or undefined, so an `aria-checked` of false is kept as an
  // answer.
  const boxes = screen
    .getAllByRole('checkbox')
    .map((box) => box.props['aria-checked'] ?? box.props.accessibilityState?.checked);
  // Three rows give two boxes, in row order: Milk unticked, Bread ticked. Rent stays a button.
  expect(boxes).toEqual([false, true]);
  const barred = screen.getByRole('button', { name: /^Rent/ });
  expect(barred).toHaveStyle({ opacity: 0.55 });
  // A barred row is faded but not disabled: its press still reaches the callback with its id.
  await fireEvent.press(barred);
  expect(pressed).toHaveBeenCalledWith('Rent');
});

test('a settled expense is faded', async () => {
  await renderFeed([expense('Milk', { settlement_id: 's' }), expense('Bread')]);
  expect(screen.getByRole('button', { name: /^Milk/ })).toHaveStyle({ opacity: 0.55 });
  expect(screen.getByRole('button', { name: /^Bread/ })).toHaveStyle({ opacity: 1 });
});

test('an IOU speaks part by part', async () => {
  await render(<ActivityItemCell item={iou} />);
  expect(screen.getByRole('image', { name: 'IOU' })).toBeTruthy();
  expect(screen.getByLabelText('On 5 Mar')).toBeTruthy();
  // The sign is a true minus, not a hyphen, and the text has to match it exactly.
  expect(screen.getByText('−$5.00')).toBeTruthy();
  expect(screen.queryByText('no icon')).toBeNull();
  expect(screen.queryByRole('button')).toBeNull();
});

test('a placeholder’s face has no letters', async () => {
  const avatar = { id: 'p', name: 'Zoe', photoUrl: null };
  const item: ActivityItem = { ...iou, style: 'expense', avatar };
  await render(<ActivityItemRow item={item} />);
  expect(screen.getByText('Z', drawn)).toBeTruthy();
  // Only `placeholder` changes here. Finding the Z first shows that the query works, so its
  // absence now means something.
  await screen.rerender(<ActivityItemRow item={{ ...item, avatar: { ...avatar, placeholder: true } }} />);
  expect(screen.queryByText('Z', drawn)).toBeNull();
});

function ChosenPayers() {
  return <Text>Payers: {useExpenseFilter().payers.join()}</Text>;
}

test('a screen follows the shared filter', async () => {
  await render(<ChosenPayers />);
  // `act` lets the redraw that the store sets off finish before the text is read.
  await act(() => setExpenseFilter({ payers: ['bo'], categories: [], splits: [], splitPeople: [] }));
  expect(screen.getByText('Payers: bo')).toBeTruthy();
  await act(clearFilters);
  expect(screen.getByText('Payers: ')).toBeTruthy();
});
