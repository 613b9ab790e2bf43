import { act, fireEvent, render, renderHook, screen } from '@testing-library/react-native';
import type { ComponentProps } from 'react';
import { KeyboardEvents } from 'react-native-keyboard-controller';
import { ChatBubble, ChatComposer, MessageScroll } from '.';
import { noDoneBar, useNoDoneBar } from './no-done-bar';

const hills = { path: 'hills', uri: 'file:///hills.jpg' };

test.each<[string, Partial<ComponentProps<typeof ChatComposer>>, boolean, boolean]>([
  ['nothing', {}, false, true],
  ['only white space', { value: ' \n ' }, false, true],
  ['a photo without words', { photos: [hills] }, false, true],
  ['words', { value: ' ok ' }, true, true],
  ['as many words as may be', { value: 'x'.repeat(4000) }, true, true],
  ['too many words', { value: `${'x'.repeat(4000)} ` }, false, true],
  ['words while a photo comes', { value: 'ok', addingPhoto: true }, false, false],
  ['words while others are sent', { value: 'ok', sending: true }, false, true],
  ['words and all photos', { value: 'ok', photos: [hills], maxPhotos: 1 }, true, false],
])('with %s, send and add are as they should be', async (_what, props, canSend, canAdd) => {
  const nothing = () => {};
  await render(
    <ChatComposer
      value=""
      photos={[]}
      maxPhotos={3}
      onChangeText={nothing}
      onAddPhoto={nothing}
      onRemovePhoto={nothing}
      onSend={nothing}
      {...props}
    />,
  );
  const enabled = (name: string) => !screen.getByRole('button', { name }).props.accessibilityState?.disabled;
  expect([enabled('Send message'), enabled('Add a photo')]).toEqual([canSend, canAdd]);
});

test('an unconfirmed message says so where its time will stand, if it has one', async () => {
  await render(<ChatBubble mine text="Hello" time="9:05 am" pending />);
  expect(screen.getByText('Sending…')).toBeTruthy();
  await screen.rerender(<ChatBubble mine text="Hello" time="" pending />);
  expect(screen.queryByText('Sending…')).toBeNull();
});

test('an input keeps the bar away from the first touch on, and not for long without focus', async () => {
  jest.useFakeTimers();
  const told = jest.fn();
  const stop = noDoneBar.onChange(() => told(noDoneBar.wanted()));
  const { result, unmount } = await renderHook(() => useNoDoneBar());
  const touch = { nativeEvent: {} } as never;
  const press = () => {
    result.current.onPressIn(touch);
    result.current.onPressOut(touch);
  };
  press();
  await act(async () => jest.advanceTimersByTime(600));
  press();
  result.current.onFocus(touch);
  await act(async () => jest.advanceTimersByTime(600));
  expect(told.mock.calls).toEqual([[true], [false], [true]]);
  await unmount();
  expect(noDoneBar.wanted()).toBe(false);
  stop();
  jest.useRealTimers();
});

test('a photo is taken off by its own badge', async () => {
  const remove = jest.fn();
  const nothing = () => {};
  await render(
    <ChatComposer
      value=""
      photos={[hills]}
      maxPhotos={3}
      onChangeText={nothing}
      onAddPhoto={nothing}
      onRemovePhoto={remove}
      onSend={nothing}
    />,
  );
  await fireEvent.press(screen.getByRole('button', { name: 'Remove photo' }));
  expect(remove).toHaveBeenCalledWith(hills);
});

test('a log that is scrolled up above the keyboard no longer follows what comes in', async () => {
  const listen = jest.spyOn(KeyboardEvents, 'addListener');
  const follow = { current: true };
  await render(<MessageScroll follow={follow}>{null}</MessageScroll>);
  const [, open] = listen.mock.calls.find(([name]) => name === 'keyboardWillShow')!;
  open({ height: 300 } as never);

  const size = { contentSize: { height: 1000 }, layoutMeasurement: { height: 600 } };
  const scrollTo = (y: number) =>
    fireEvent.scroll(screen.root!, { nativeEvent: { contentOffset: { y }, ...size } });
  await scrollTo(700);
  expect(follow.current).toBe(true);
  await scrollTo(600);
  expect(follow.current).toBe(false);
});
