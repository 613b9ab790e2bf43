import { act, renderHook } from '@testing-library/react-native';
import { sessionEnded } from '@/core/session/session-end';
import { clearAllDrafts, draftCount, draftKey } from './draft-store';
import { useKeepDraft, useSheetDraft } from './use-sheet-draft';

/** A sheet with one text field. */
async function open(key: string | null, ttl?: number) {
  const { result, rerender, unmount } = await renderHook(
    ({ text }: { text: string | null }) => {
      const draft = useSheetDraft<string>(key, { ttl });
      // Null means that nothing was typed yet, so the restored draft counts as the value; a typed
      // empty string counts as empty.
      useKeepDraft(draft, text ?? draft.initial ?? '', !(text ?? draft.initial));
      return draft;
    },
    { initialProps: { text: null as string | null } },
  );
  return { draft: () => result.current, type: (text: string) => rerender({ text }), close: unmount };
}

beforeEach(() => {
  jest.useFakeTimers({ now: 0 });
  clearAllDrafts();
});
afterEach(() => jest.useRealTimers());

test('what was typed is there again for a minute', async () => {
  const sheet = await open('note|1');
  await sheet.type('Milk');
  await sheet.close();
  jest.setSystemTime(60_000);
  const again = await open('note|1');
  expect(again.draft()).toMatchObject({ initial: 'Milk', restored: true });
  // Closing without typing saves the draft again at 60,000, so it lasts until 120,000 and is gone
  // one millisecond later.
  await again.close();
  jest.setSystemTime(120_001);
  expect((await open('note|1')).draft()).toMatchObject({ initial: null, restored: false });
  expect(draftCount()).toBe(0);
});

test.each([
  ['sent', async (sheet: Awaited<ReturnType<typeof open>>) => act(() => sheet.draft().commit())],
  ['emptied', async (sheet: Awaited<ReturnType<typeof open>>) => sheet.type('')],
])('a sheet that was %s leaves nothing behind', async (_, end) => {
  const first = await open('note|1');
  await first.type('Milk');
  await first.close();
  const sheet = await open('note|1');
  await sheet.type('Milk and tea');
  await end(sheet);
  await sheet.close();
  expect(draftCount()).toBe(0);
});

test('a sheet that closes after its user has signed out keeps nothing for the next', async () => {
  const sheet = await open('note|1');
  await sheet.type('Of Tom');
  // This raises the count of clears above the one noted at opening, so the unmount below saves
  // nothing.
  sessionEnded();
  await sheet.close();
  expect(draftCount()).toBe(0);
});

test('after "Clear" the note goes, and what is typed next is kept', async () => {
  // The lifetime is stored with the draft, so it still applies when the next sheet opens with the
  // default one.
  const first = await open('note|1', Number.POSITIVE_INFINITY);
  await first.type('Milk');
  await first.close();
  jest.setSystemTime(1e12);
  const sheet = await open('note|1');
  // Unlike `commit`, `clear` does not mark the sheet as done, so "Tea" is saved on closing.
  await act(() => sheet.draft().clear());
  expect(sheet.draft().restored).toBe(false);
  await sheet.type('Tea');
  await sheet.close();
  expect((await open('note|1')).draft().initial).toBe('Tea');
});

test('a sheet without a key keeps nothing', async () => {
  const sheet = await open(null);
  await sheet.type('Milk');
  await sheet.close();
  expect(draftCount()).toBe(0);
});

// Undefined and an empty string both become "-", while 0 stays "0".
test('keys tell apart what is missing and what is nothing', () => {
  expect([draftKey('entry', 'iou', undefined), draftKey('entry', 0, '')]).toEqual([
    'entry|iou|-',
    'entry|0|-',
  ]);
});
