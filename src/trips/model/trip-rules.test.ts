/*
 * Pins down the date rules of trips and the lookup of covers. The rules that depend on the day get
 * it as an argument, so no result hangs on the clock. Days are YYYY-MM-DD strings, which sort as
 * dates do.
 */
import type { GroupRecord, GroupSettings } from '@/core/records';
import { TRIP_COVER_ART, TRIP_COVER_KEYS, tripCoverEmoji, tripCoverKey } from '@/ui/icons/cover-art';
import { reopenPlan, tripDateLabel, tripPhase, tripProgress } from './trip-rules';

/**
 * The cast lets a trip carry no more than these rules read. Its created_at matters only where
 * start_date is missing.
 */
const trip = (settings: GroupSettings, status: GroupRecord['status'] = 'active') =>
  ({ settings, status, created_at: '2025-03-07T12:00:00' }) as GroupRecord;

const WEEKEND = { start_date: '2025-03-07', end_date: '2025-03-09' };

// Both ends count, so 7 to 9 March makes 3 days. On the 12th the day number would be 6, but it is
// capped at the total.
test.each([
  ['2025-03-06', 'planning', { total: 3, elapsed: 0, remaining: 3, fraction: 0 }],
  ['2025-03-07', 'active', { total: 3, elapsed: 1, remaining: 2, fraction: 1 / 3 }],
  ['2025-03-09', 'active', { total: 3, elapsed: 3, remaining: 0, fraction: 1 }],
  ['2025-03-12', 'ended', { total: 3, elapsed: 3, remaining: 0, fraction: 1 }],
])('a weekend away on %s is %s', (today, phase, progress) => {
  expect(tripPhase(trip(WEEKEND), today)).toBe(phase);
  expect(tripProgress(trip(WEEKEND), today)).toEqual(progress);
});

test('a trip is over when its organiser says so, or when its days have run out', () => {
  expect(tripPhase(trip(WEEKEND, 'ended'), '2025-03-01')).toBe('ended');
  // Here the start lies ahead and the end behind; ended wins because it is checked before
  // planning.
  expect(tripPhase(trip({ start_date: '2025-04-01', end_date: '2025-03-09' }), '2025-03-10')).toBe('ended');
  expect(tripPhase(trip({}), '2030-01-01')).toBe('active');
  // Without a start the count begins at created_at, 7 March, which makes the 10th day 4.
  expect(tripProgress(trip({}), '2025-03-10')).toEqual({
    total: null,
    elapsed: 4,
    remaining: null,
    fraction: 0,
  });

  // On its last day a trip still runs, so there is nothing to reopen and no new end to set.
  expect(reopenPlan(trip(WEEKEND), '2025-03-09')).toEqual({ reopen: false, endDate: null });
  expect(reopenPlan(trip(WEEKEND, 'ended'), '2025-03-08')).toEqual({ reopen: true, endDate: null });
  expect(reopenPlan(trip(WEEKEND, 'ended'), '2025-03-11')).toEqual({
    reopen: true,
    endDate: '2025-03-11',
  });
});

test('a trip says when it is', () => {
  expect(tripDateLabel(trip({ start_date: '2025-12-30', end_date: '2026-01-02' }))).toBe('30 Dec – 2 Jan');
  expect(tripDateLabel(trip({ start_date: '2025-03-07' }))).toBe('From 7 Mar');
  expect(tripDateLabel(trip({ start_date: '2025-03-07', end_date: '2025-03-07' }))).toBe('7 Mar');
  expect(tripDateLabel(trip({ end_date: '2025-03-07' }))).toBe('');
});

test('a cover is known by its key and by its emoji, with or without the sign for colour', () => {
  for (const key of TRIP_COVER_KEYS) {
    expect(tripCoverKey(TRIP_COVER_ART[key].emoji)).toBe(key);
    expect(tripCoverKey(TRIP_COVER_ART[key].emoji.replace('\uFE0F', ''))).toBe(key);
  }
  // Case matters, so 'Beach' falls back to flight while ' beach ' below is trimmed and found; a
  // known emoji written twice is no match either.
  expect([null, ' ', 'Beach', '🤿', '🏝️🏝️'].map(tripCoverKey)).toEqual(Array(5).fill('flight'));
  expect([tripCoverKey(' beach '), tripCoverEmoji('road')]).toEqual(['beach', '🚗']);
});
