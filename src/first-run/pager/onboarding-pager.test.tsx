/*
 * Renders the pager with two pages and checks that a quick second press can't set off the page it
 * has just opened. The wrapper keeps the index as the pager's caller must, and only the current
 * page draws a button, so the query by role finds one.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { useSharedValue } from 'react-native-reanimated';
import { Button } from '@/ui';
import { OnboardingPager } from './onboarding-pager';

function Pages({ onLast }: { onLast: () => void }) {
  const [index, setIndex] = useState(0);
  const position = useSharedValue(0);
  return (
    <OnboardingPager
      count={2}
      index={index}
      onIndexChange={setIndex}
      maxIndex={1}
      width={400}
      position={position}
      renderPage={(page, active) =>
        active && <Button title="Next" onPress={page === 0 ? () => setIndex(1) : onLast} />
      }
    />
  );
}

test('a double press opens the next page, and does nothing there', async () => {
  jest.useFakeTimers();
  const onLast = jest.fn();
  await render(<Pages onLast={onLast} />);
  const wait = () => act(async () => void jest.advanceTimersByTime(500));
  const press = () => fireEvent.press(screen.getByRole('button', { name: 'Next' }));
  await wait();
  await press();
  // The index is already 1 here, so this press meets the button wired to onLast.
  await press();
  expect(onLast).not.toHaveBeenCalled();
  await wait();
  await press();
  expect(onLast).toHaveBeenCalledTimes(1);
});
