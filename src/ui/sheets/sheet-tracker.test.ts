/*
 * Drives a fresh tracker by hand under fake timers and logs the name of each step as it runs, so
 * an expectation shows both whether steps have run and in which order.
 */
import { createSheetTracker } from './sheet-tracker';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function setUp() {
  const tracker = createSheetTracker();
  const ran: string[] = [];
  return { ...tracker, ran, after: (name: string) => tracker.afterSheets(() => ran.push(name)) };
}

test('without a sheet a step runs on the next turn, never within the call', () => {
  const { after, shown, ran } = setUp();
  after('first');
  // The 0 ms timer of `first` is already set, and a sheet that comes now doesn't lengthen it;
  // `second` joins the same batch.
  shown('late');
  after('second');
  expect(ran).toEqual([]);
  jest.advanceTimersByTime(0);
  expect(ran).toEqual(['first', 'second']);
});

test('a step waits until the last sheet has gone', () => {
  const { after, shown, gone, ran } = setUp();
  shown('a');
  shown('b');
  after('step');
  gone('a');
  expect(ran).toEqual([]);
  gone('b');
  expect(ran).toEqual(['step']);
  // The flush on `gone` emptied the queue and cleared the 1200 ms timer, so nothing runs twice.
  jest.advanceTimersByTime(5000);
  expect(ran).toEqual(['step']);
});

test('a sheet that never goes holds a batch 1200 ms, counted from its first step', () => {
  const { after, shown, ran } = setUp();
  shown('stuck');
  after('first');
  jest.advanceTimersByTime(1000);
  after('second');
  jest.advanceTimersByTime(199);
  expect(ran).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(ran).toEqual(['first', 'second']);
});

test('a step queued by a step waits for its own turn', () => {
  const { afterSheets, after, ran } = setUp();
  afterSheets(() => after('next'));
  // `flush` resets `timer` and swaps the queue before it runs the steps, so `next` gets a timer of
  // its own.
  jest.advanceTimersToNextTimer();
  expect(ran).toEqual([]);
  jest.advanceTimersToNextTimer();
  expect(ran).toEqual(['next']);
});
