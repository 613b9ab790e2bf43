/*
 * Checks how amounts are written, which parts of a figure are faint, how far text may grow with
 * the font-size setting, and what reaches a phone's screen reader. The figure tests go through one
 * helper that turns a rendered amount into a plain string.
 */
import { render, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { Money, moneyText, Text, TightText } from '..';
import { Toggle } from '../controls/toggle';
import { ErrorText } from './error-text';

// The minus here is the true minus sign, not a hyphen. -0.004 is under half a cent, so it loses
// its sign.
test.each([
  [-0.004, false, '$0.00'],
  [-0.01, false, '−$0.01'],
  [0, true, '$0.00'],
  [12.5, true, '+$12.50'],
  [12.5, false, '$12.50'],
  [-1234.5, true, '−$1,234.50'],
])('the text of %s, signed: %s', (amount, signed, text) => {
  // Each expected text ends in two decimals, so the point is third from the end: index 4 in the
  // seven characters of "+$12.50".
  expect(moneyText(amount, 'AUD', signed)).toEqual({ text, point: text.length - 3 });
});

/**
 * Has to equal `colors.textFaint`, which `Money` gives its faint parts.
 */
const FAINT = '#6B6C74';

/** What stands in the figure, with its faint parts in brackets. */
async function figure(money: React.ReactElement): Promise<string> {
  await render(money);
  const root = screen.root!;
  const parts = root.children.map((part) => {
    // Bare strings are at full strength; a nested element must have the faint colour, or the check
    // below fails.
    if (typeof part === 'string') return part;
    expect(StyleSheet.flatten(part.props.style).color).toBe(FAINT);
    return `(${part.children.join('')})`;
  });
  // Clears the screen, so that the next call within the same test finds its own root.
  await screen.unmount();
  return parts.join('');
}

test('symbols and cents of a figure are faint where the figure is large', async () => {
  expect(await figure(<Money dollars={-5} faintSymbol />)).toBe('(−$)5.00');
  expect(await figure(<Money dollars={3} currency="GBP" faintSymbol />)).toBe('(£)3.00');
  // Only the digits after the point are faint, not the point itself.
  expect(await figure(<Money dollars={1234.5} variant="title1" />)).toBe('$1,234.(50)');
  expect(await figure(<Money dollars={1234.5} variant="title3" />)).toBe('$1,234.50');
  // A zero keeps its cents at full strength unless `faintSymbol` is set, as the next line shows.
  expect(await figure(<Money cents={0} variant="display" />)).toBe('$0.00');
  expect(await figure(<Money cents={0} variant="display" faintSymbol />)).toBe('($)0.(00)');
  expect(await figure(<Money cents={1234.5} />)).toBe('$12.35');
  // `dollars` wins even when it is 0, since only null or undefined falls back to `cents`.
  expect(await figure(<Money cents={500} dollars={0} />)).toBe('$0.00');
});

test('the font-size setting is capped by place, by size and by the caller', async () => {
  await render(
    <>
      <Text>plain</Text>
      <Text variant="display">display</Text>
      <Text variant="display" maxFontSizeMultiplier={1.5}>
        asked
      </Text>
      <Text variant="title1">title</Text>
      <Money dollars={1} variant="title1" testID="large figure" />
      <TightText>
        <Text>tight</Text>
        <Money dollars={2} variant="caption" testID="tight figure" />
      </TightText>
    </>,
  );
  const caps = ['plain', 'display', 'asked', 'title', 'tight'].map(
    (text) => screen.getByText(text).props.maxFontSizeMultiplier,
  );
  // The caller's 1.5 beats the 1.2 of the display size. A `title1` text keeps the general cap of
  // 2, while `Money` of that variant is held to 1.2.
  expect(caps).toEqual([2, 1.2, 1.5, 2, 1.2]);
  expect(screen.getByTestId('large figure').props.maxFontSizeMultiplier).toBe(1.2);
  expect(screen.getByTestId('tight figure').props.maxFontSizeMultiplier).toBe(1.2);
});

test('a phone says errors at once, and what a switch is for', async () => {
  await render(
    <>
      <ErrorText>Enter an amount.</ErrorText>
      <Toggle label="Weekly summary" value onValueChange={() => {}} />
    </>,
  );
  expect(screen.getByText('Enter an amount.').props.accessibilityLiveRegion).toBe('assertive');
  expect(screen.getByLabelText('Weekly summary').props).toHaveProperty('accessibilityLabel');
});
