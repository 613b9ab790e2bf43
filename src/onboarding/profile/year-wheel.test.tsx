import { fireEvent, render, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { YearWheel } from './year-wheel';

function Demo() {
  const [year, setYear] = useState(2022);
  return <YearWheel label="Since" years={[2020, 2021, 2022, 2023]} value={year} onChange={setYear} />;
}

function wheel() {
  let part = screen.getByText('2021');
  while (!part.props.contentOffset) part = part.parent!;
  return part;
}

test('a wheel that is turned chooses the year in its middle, and is left to the finger', async () => {
  await render(<Demo />);
  const start = wheel().props.contentOffset;
  await fireEvent.scroll(wheel(), { nativeEvent: { contentOffset: { y: 30 } } });
  expect(screen.getByLabelText('Since')).toHaveAccessibilityValue({ text: '2021' });
  expect(wheel().props.contentOffset).toEqual(start);
});
