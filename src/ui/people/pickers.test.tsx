/*
 * Renders the pickers and checks, through the roles and labels that a screen reader uses, which
 * faces are selected after presses and new props.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { namedFaces, OwnerPicker, PayerPicker } from '.';

const people = namedFaces([
  { id: 'sam', name: 'Sam', imageUrl: null, you: true },
  { id: 'bo', name: 'Bo', imageUrl: null, you: false },
]);

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * The label may sit under either prop name. The query throws when nothing is selected, so an empty
 * selection fails the test instead of giving an empty list.
 */
const selected = () =>
  screen
    .getAllByRole('button', { selected: true })
    .map((button) => button.props['aria-label'] ?? button.props.accessibilityLabel);

/**
 * The picker doesn't remember the payer, so this parent does; without it the second press on Bo
 * would count as a new choice.
 */
function Payer({ onChoice }: { onChoice: (id: string) => void }) {
  const [payerId, setPayerId] = useState('sam');
  const choose = (id: string) => {
    onChoice(id);
    setPayerId(id);
  };
  return <PayerPicker people={people} payerId={payerId} onChange={choose} />;
}

test('one person pays, and a second press leaves it so', async () => {
  const chosen = jest.fn();
  await render(<Payer onChoice={chosen} />);
  expect(selected()).toEqual(['Sam, you']);
  await press('Bo');
  await press('Bo');
  expect(selected()).toEqual(['Bo']);
  // Two presses but one call: the second finds Bo already chosen.
  expect(chosen.mock.calls).toEqual([['bo']]);
});

test('a line without owners is shared', async () => {
  const nothing = () => {};
  await render(<OwnerPicker people={people} owners={[]} onShared={nothing} onToggle={nothing} />);
  expect(selected()).toEqual(['Shared']);
  // The same picker with new owners: Shared must lose its mark when Bo gets his.
  await screen.rerender(
    <OwnerPicker people={people} owners={['bo']} onShared={nothing} onToggle={nothing} />,
  );
  expect(selected()).toEqual(['Bo']);
});
