/*
 * Drives the code field's hook with look-ups whose answers the tests hold back, so that each
 * answer can arrive in whatever order a test needs. Typing or scanning opens a pending check,
 * answer() settles it by its code, and now() reads what the hook shows afterwards.
 */
import { act, renderHook } from '@testing-library/react-native';
import { CODE_UNKNOWN } from '@/first-run/flow';
import { fetchCardExtras } from '../onboarding-data';
import { SUCCESS_BEAT_MS } from '../scanning/house-qr-camera';
import { type CodeCheck, checkHouseCode, UNCHECKED } from './check-house-code';
import { useCodeLookup } from './use-code-lookup';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/platform/qr-camera', () => ({}));
jest.mock('./check-house-code', () => ({ UNCHECKED: 'Unchecked', checkHouseCode: jest.fn() }));
jest.mock('../onboarding-data');

/**
 * Resolvers of the pending checks by code. A second look-up of the same code replaces the first
 * resolver, so answer() then settles the newer one.
 */
const answers = new Map<string, (check: CodeCheck) => void>();
const onClaim = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  answers.clear();
  jest.mocked(fetchCardExtras).mockResolvedValue(null);
  jest
    .mocked(checkHouseCode)
    .mockImplementation((code) => new Promise((resolve) => void answers.set(code, resolve)));
});

/**
 * The result is read anew on each call, because type and scan are closures over the code and
 * look-up of one render.
 */
const open = async () => {
  const { result } = await renderHook(() =>
    useCodeLookup({ houseId: null, preview: false, onClaim, onFound: () => {} }),
  );
  return {
    now: () => result.current,
    type: (text: string) => act(() => result.current.type(text)),
    scan: (text: string) => act(() => result.current.scan(text)),
    answer: (code: string, check: CodeCheck) => act(async () => answers.get(code)!(check)),
  };
};

const house = (name: string) =>
  ({ kind: 'found', preview: { house_id: name, name, group_type: 'house' } }) as CodeCheck;

test('the newest entry wins, and a find is seen before it can be joined', async () => {
  const { now, type, answer } = await open();
  await type('abc123');
  await type('abc1234');
  await type('ABC12345');
  await answer('ABC12345', house('Right'));
  // This check began as entry 1 and the newest is 3, so its late answer is dropped.
  await answer('ABC123', house('Wrong'));
  expect(now()).toMatchObject({ code: 'ABC12345', found: { preview: { name: 'Right' }, via: 'code' } });
  expect(now().revealed).toBe(false);
  await act(() => jest.advanceTimersByTime(SUCCESS_BEAT_MS));
  expect(now().revealed).toBe(true);
  // Shortening the code is a new entry too, so the find goes at once, without an answer.
  await type('ABC1234');
  expect(now()).toMatchObject({ found: null, revealed: false });
});

test('six unknown characters may be the beginning of eight; scanned ones are not', async () => {
  const { now, type, scan, answer } = await open();
  await type('ABC123');
  await answer('ABC123', { kind: 'problem', message: CODE_UNKNOWN });
  expect(now()).toMatchObject({ keepTyping: true, problem: null });
  // A scan is ignored during a check or after a find; the problem above leaves the way open.
  await scan('ABC124');
  await answer('ABC124', { kind: 'problem', message: CODE_UNKNOWN });
  expect(now()).toMatchObject({ keepTyping: false, problem: CODE_UNKNOWN });
  await type('https://example.com/other');
  expect(now()).toMatchObject({ code: '', problem: 'That link isn’t a Hovi invite.' });
  await scan('ABC125');
  await answer('ABC125', { kind: 'claim' });
  expect(onClaim).toHaveBeenCalledWith('ABC125', 'qr');
});

test('a code that could not be checked can be looked up again', async () => {
  const { now, type, answer } = await open();
  await type('ABC123');
  expect(now().again).toBeNull();
  await answer('ABC123', { kind: 'problem', message: UNCHECKED });
  // The retry takes a new entry number and opens a second check for the same code.
  await act(() => now().again?.());
  expect(now()).toMatchObject({ code: 'ABC123', checking: true, problem: null });
  await answer('ABC123', house('Right'));
  expect(now().found?.preview.name).toBe('Right');
});
