/*
 * Renders pieces of the interface kit and checks them as a user or a screen reader meets them: by
 * role, name, state and value. Fields that have to react to their own changes sit in small
 * stateful wrappers, so that what they send up comes back as their value. Layout and photo events
 * don't happen by themselves under the test renderer, so the tests fire them by hand, and the
 * order in which they fire matters.
 */
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { router } from 'expo-router';
import { NavigationRouteContext } from 'expo-router/react-navigation';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Avatar, Button, Group, Input, ListRow, PhotoLightbox, SheetHeader, Toast } from '@/ui';
import { PriceField } from './form/price-field';
import { AppHeader, type TitleLayout } from './headers/app-header';
import { BackButton } from './headers/header-buttons';

const nothing = () => {};

test('a loading button keeps its title for the ear, and answers no press', async () => {
  const save = jest.fn();
  await render(<Button title="Save" onPress={save} loading />);
  // The lookup is a check in itself: it throws unless the button is still named Save and is both
  // busy and disabled.
  const button = screen.getByRole('button', { name: 'Save', busy: true, disabled: true });
  await userEvent.press(button);
  expect(save).not.toHaveBeenCalled();
});

/**
 * Holds the search text, so that clearing it comes back to the field as an empty value. The
 * password field is given no value at all.
 */
function Form() {
  const [search, setSearch] = useState('milk');
  return (
    <>
      <Input label="Search" value={search} onChangeText={setSearch} onClear={() => setSearch('')} />
      <Input label="Password" secureTextEntry error="Too short" />
    </>
  );
}

test('a field can be cleared while it holds something, and shows a password on request', async () => {
  await render(<Form />);
  await userEvent.press(screen.getByRole('button', { name: 'Clear' }));
  expect(screen.getByLabelText('Search')).toHaveProp('value', '');
  // The button goes with the text: once the value is empty there is nothing left to clear.
  expect(screen.queryByRole('button', { name: 'Clear' })).toBeNull();

  const password = screen.getByLabelText('Password');
  expect(password).toHaveProp('secureTextEntry', true);
  expect(password).toHaveProp('accessibilityHint', 'Too short');
  await userEvent.press(screen.getByRole('button', { name: 'Show password' }));
  expect(password).toHaveProp('secureTextEntry', false);
  await userEvent.press(screen.getByRole('button', { name: 'Hide password' }));
  expect(password).toHaveProp('secureTextEntry', true);
});

/**
 * Feeds each change back into the field, so that the next key meets the value the field made of
 * the last one.
 */
function Price() {
  const [price, setPrice] = useState('');
  return <PriceField value={price} onChangeText={setPrice} surface="" width={80} currency="THB" />;
}

// A comma before three digits groups thousands (1,200 is 1200), before two it marks decimals (1,20
// is 1.20). A point followed by three digits stays a decimal point, and the third digit is
// dropped. The rows with a backspace check that deleting doesn't change the reading: 12,505 less
// its last figure is 12.50, while 12345 less its last is 1234.
test.each([
  ['1,200', '1200'],
  ['1,20', '1.20'],
  ['1.200', '1.20'],
  ['1.234,50', '1.23'],
  ['1,234,567', '1234567'],
  ['12,505<', '12.50'],
  ['12,5050<<', '12.50'],
  ['12345<', '1234'],
])('an amount that is typed as %s, "<" for a backspace, is %s', async (typed, price) => {
  await render(<Price />);
  const field = screen.getByLabelText('Price');
  for (const key of typed) {
    // Read anew for each key, because a backspace takes the last character of what the field holds
    // now, not of what was typed.
    const { value } = field.props;
    await fireEvent.changeText(field, key === '<' ? value.slice(0, -1) : value + key);
  }
  expect(field).toHaveProp('value', price);
  screen.getByText('$', { includeHiddenElements: true });
});

describe('a group', () => {
  /** The rounded corners around a row's press: top, bottom, both or none. */
  function cornersOf(title: string): string {
    // The rounding is on the view around the pressable, not on the pressable. The left corners
    // stand for both sides and a missing radius counts as 0, so 15/0 is a row rounded at its top
    // alone.
    const around = screen.getByRole('button', { name: title }).parent;
    const style = StyleSheet.flatten(around?.props.style) ?? {};
    return `${style.borderTopLeftRadius ?? 0}/${style.borderBottomLeftRadius ?? 0}`;
  }

  test('rounds its outer rows, those that a condition leaves out not counted', async () => {
    await render(
      <Group>
        {false}
        <ListRow title="One" onPress={nothing} />
        {[<ListRow key="two" title="Two" onPress={nothing} />]}
        <ListRow title="Three" onPress={nothing} />
        {null}
      </Group>,
    );
    // One comes after a false and Three before a null, yet both count as outer rows. Two sits in a
    // nested array and is still a row in the middle, without corners.
    expect(['One', 'Two', 'Three'].map(cornersOf)).toEqual(['15/0', '0/0', '0/15']);
  });

  test('clips as a whole when it holds more than rows', async () => {
    await render(
      <Group>
        <ListRow title="One" onPress={nothing} />
        <View />
      </Group>,
    );
    // A plain view is no row, so the row beside it gets no corners of its own.
    expect(cornersOf('One')).toBe('0/0');
  });
});

test('a way back where there is no screen behind leads home', async () => {
  await render(<BackButton />);
  await userEvent.press(screen.getByRole('button', { name: 'Go back' }));
  expect(router.back).toHaveBeenCalledTimes(1);

  // Holds for the next call alone, so the first press above went back and the second finds nothing
  // behind it.
  jest.mocked(router.canGoBack).mockReturnValueOnce(false);
  await userEvent.press(screen.getByRole('button', { name: 'Go back' }));
  expect(router.replace).toHaveBeenCalledWith('/');
});

// A closeButton that is given wins over the name of the route. Left out, the route decides: invite
// hides the control, while new-trip and a sheet without any route show it.
test.each([
  ['invite', undefined, false],
  ['invite', true, true],
  ['new-trip', undefined, true],
  ['new-trip', false, false],
  [undefined, undefined, true],
])('on the sheet "%s" with closeButton %s the close control shows: %s', async (name, closeButton, shows) => {
  await render(
    <NavigationRouteContext value={name === undefined ? undefined : { key: name, name }}>
      <SheetHeader title="Title" onClose={nothing} closeButton={closeButton} />
    </NavigationRouteContext>,
  );
  expect(screen.queryByRole('button', { name: 'Close' }) !== null).toBe(shows);
});

test('a header reports where its title stands once all of it is measured', async () => {
  const reports: TitleLayout[] = [];
  await render(<AppHeader title="Lorne" onTitleLayout={(layout) => reports.push(layout)} />);
  const box = (x: number, y: number) => ({ nativeEvent: { layout: { x, y, width: 100, height: 20 } } });
  const title = screen.getByText('Lorne').parent!;
  await fireEvent(title, 'layout', box(3, 4));
  await fireEvent(title.parent!, 'layout', box(10, 20));
  // Two of the three nested boxes are measured, and a position reported now would lack the offset
  // of the outermost.
  expect(reports).toEqual([]);
  await fireEvent(title.parent!.parent!, 'layout', box(100, 200));
  // The title's place is the sum of the three offsets, 3 + 10 + 100 = 113 across and 4 + 20 + 200
  // = 224 down, with the title's own size. The region is the outermost box as measured.
  expect(reports).toEqual([
    {
      leading: undefined,
      title: { x: 113, y: 224, width: 100, height: 20 },
      region: { x: 100, y: 200, width: 100, height: 20 },
    },
  ]);
});

test('a toast goes 2.5 seconds after it came, whatever is drawn meanwhile', async () => {
  jest.useFakeTimers();
  const first = jest.fn();
  const latest = jest.fn();
  await render(<Toast message="Copied" onHide={first} />);
  await act(async () => jest.advanceTimersByTime(2000));
  // Neither a new message nor a new callback starts the time again: 2000 + 499 + 1 ms after the
  // first render the toast goes, and it calls the callback it holds by then, not the one it came
  // with.
  await screen.rerender(<Toast message="Copied again" onHide={latest} />);
  await act(async () => jest.advanceTimersByTime(499));
  expect(latest).not.toHaveBeenCalled();
  await act(async () => jest.advanceTimersByTime(1));
  expect(latest).toHaveBeenCalledTimes(1);
  expect(first).not.toHaveBeenCalled();
  jest.useRealTimers();
});

test('letters stay while a photo loads; a drawn face pulses until it has come or failed', async () => {
  // Counts the nodes below the face that are marked aria-hidden. The options it reads are declared
  // further down, which works because it is first called after that.
  const pulses = () =>
    screen.getByTestId('face', hidden).queryAll((node) => node.props['aria-hidden']).length;
  const hidden = { includeHiddenElements: true };
  const face = (initials?: string, imageUrl = 'https://example.com/a.jpg') => (
    <View testID="face">
      <Avatar name="Sam" initials={initials} imageUrl={imageUrl} />
    </View>
  );
  await render(face('SO'));
  expect(screen.getByText('SO', hidden)).toBeOnTheScreen();
  expect(pulses()).toBe(1); // the face itself

  await screen.rerender(face());
  // Kept as a measure to compare with, so the test needn't know how many hidden nodes a loading
  // face has.
  const loading = pulses();
  const image = screen.getByTestId('face', hidden).queryAll((node) => node.type === 'Image')[0]!;
  await fireEvent(image, 'error');
  expect(pulses()).toBe(loading - 1);
  // A failure belongs to its address: another photo is loaded afresh, and the pulse is back.
  await screen.rerender(face(undefined, 'https://example.com/b.jpg'));
  expect(pulses()).toBe(loading);
});

test('a viewer opens by its picture, or by its caller alone', async () => {
  await render(
    <PhotoLightbox uri="a.jpg" label="Open receipt">
      <View />
    </PhotoLightbox>,
  );
  await userEvent.press(screen.getByRole('button', { name: 'Open receipt' }));
  await userEvent.press(screen.getByRole('button', { name: 'Close' }));
  expect(screen.queryByRole('button', { name: 'Close' })).toBeNull();

  const close = jest.fn();
  // The new key mounts a fresh viewer, so no state of the first one carries over.
  await screen.rerender(<PhotoLightbox key="controlled" uri="a.jpg" visible onClose={close} />);
  await userEvent.press(screen.getByRole('button', { name: 'Close' }));
  expect(close).toHaveBeenCalledTimes(1);
  // Still open after the press, since the caller never took visible back; closing is up to the
  // caller here.
  expect(screen.getByRole('button', { name: 'Close' })).toBeOnTheScreen();
});

test('a photo is asked for twice by itself, and again at a press', async () => {
  await render(<PhotoLightbox uri="a.jpg" visible />);
  // Looks the photo up again for every event, so it doesn't hold on to an element that a new
  // attempt may have replaced.
  const answer = (event: 'load' | 'error') => fireEvent(screen.getAllByLabelText('Photo').at(-1)!, event);
  const retry = () => screen.queryByRole('button', { name: 'Retry' });
  await answer('error');
  // The first failure leads to a second attempt without a word; only when that fails too does the
  // button appear.
  expect(retry()).toBeNull();
  await answer('error');
  await userEvent.press(retry()!);
  await answer('load');
  expect(retry()).toBeNull();
});
