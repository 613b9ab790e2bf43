/*
 * Checks what a screen reader hears as the balance on a friend's row: cents above zero are owed to
 * the user, cents below zero by the user, and the amount is read without a minus sign.
 */
import { render, screen } from '@testing-library/react-native';
import { samLee } from '../testing';
import { PersonRow } from './person-row';

test.each([
  [650, 'owes you $6.50'],
  [-1200, 'you owe $12.00'],
  [0, 'Settled'],
])('%d cents with a friend are heard as "%s"', async (cents, text) => {
  await render(
    <PersonRow person={{ friend: samLee, cents, lastAt: '' }} username="sam" photo={null} first />,
  );
  expect(screen.getByRole('button', { name: 'Sam Lee' })).toHaveAccessibilityValue({ text });
});
