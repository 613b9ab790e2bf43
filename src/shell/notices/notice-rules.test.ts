/*
 * Pins down how raw rows become notices, when a notice is live, which one shows, when that may
 * next change, and how dismissals are kept. The notices are built through one helper that runs the
 * real normalizer, so the other rules are tried on the shape it gives. All times are fixed around
 * one moment, so no case depends on the clock.
 */
import {
  currentNotice,
  isNoticeLive,
  nextNoticeChange,
  normalizeNotice,
  type ServiceNotice,
  withDismissed,
} from './notice-rules';

const TEN = Date.parse('2026-03-01T10:00:00Z');

/**
 * The assertion holds only while a change leaves id, message and starts_at usable; cases that
 * expect null call normalizeNotice themselves.
 */
const notice = (change: Partial<ServiceNotice> = {}): ServiceNotice =>
  normalizeNotice({ id: 'a', message: 'Slow today', starts_at: '2026-03-01T09:00:00Z', ...change })!;

test('a row becomes a notice only with what it needs, and with a safe link', () => {
  expect(normalizeNotice({ id: 'a', message: ' ', starts_at: '2026-03-01' })).toBeNull();
  expect(normalizeNotice({ id: 7, message: 'x', starts_at: '2026-03-01' })).toBeNull();
  expect(normalizeNotice('nonsense')).toBeNull();
  expect(notice({ title: '  ' })).toMatchObject({ title: null, tone: 'info', dismissible: true });
  expect(notice({ tone: 'Warning' as never }).tone).toBe('info');
  expect(notice({ dismissible: false }).dismissible).toBe(false);
  // Without a created_at of its own, a notice takes over its starts_at.
  expect(notice().created_at).toBe('2026-03-01T09:00:00Z');
  const links = ['HTTPS://hovi.app/x', 'ftp://hovi.app', 'mailto:a@b.c', 'hovi.app', 'javascript:alert(1)'];
  // The scheme is matched without regard to case and the link comes back as written; 'hovi.app' is
  // dropped for want of a scheme.
  expect(links.map((link_url) => notice({ link_url }).link_url)).toEqual([links[0], null, null, null, null]);
});

test('a notice is live from its start until just before its end', () => {
  const ending = notice({ ends_at: '2026-03-01T10:00:00Z' });
  expect([TEN - 1, TEN].map((now) => isNoticeLive(ending, now))).toEqual([true, false]);
  const starting = notice({ starts_at: '2026-03-01T10:00:00Z' });
  expect([TEN - 1, TEN].map((now) => isNoticeLive(starting, now))).toEqual([false, true]);
  // 'soon' parses to NaN, and a comparison with NaN is false, so an unreadable start or end keeps
  // a notice from being live.
  expect(isNoticeLive(notice({ ends_at: 'soon' }), TEN)).toBe(false);
  expect(isNoticeLive(notice({ starts_at: 'soon' }), TEN)).toBe(false);
});

test('the newest notice that was not dismissed shows', () => {
  const older = notice({ id: 'older', starts_at: '2026-03-01T08:00:00Z', dismissible: false });
  const first = notice({ id: 'first', created_at: '2026-02-01T00:00:00Z' });
  const second = notice({ id: 'second', created_at: '2026-02-02T00:00:00Z' });
  const all = [older, first, second];
  // Both first and second start at 09:00, so the later created_at decides.
  expect(currentNotice(all, TEN, [])?.id).toBe('second');
  expect(currentNotice(all, TEN, ['second'])?.id).toBe('first');
  // Its id is among the dismissed, but older is not dismissible, so the dismissal has no hold on
  // it.
  expect(currentNotice(all, TEN, ['second', 'first', 'older'])?.id).toBe('older');
  expect(currentNotice([], TEN, [])).toBeNull();
});

test('the next change is the nearest start or end ahead', () => {
  const list = [
    notice({ ends_at: '2026-03-01T12:00:00Z' }),
    notice({ starts_at: '2026-03-01T11:00:00Z' }),
    notice({ ends_at: '2026-03-01T10:00:00Z' }),
  ];
  // The end at 10:00 equals now and so is not ahead; 11:00 is nearer than 12:00.
  expect(nextNoticeChange(list, TEN)).toBe(Date.parse('2026-03-01T11:00:00Z'));
  expect(nextNoticeChange([notice()], TEN)).toBeNull();
});

test('the phone remembers the last 50 dismissals', () => {
  const ids = Array.from({ length: 50 }, (_, i) => `n${i}`);
  // 50 held ids and a new one make 51, so n0 falls off the front.
  expect(withDismissed(ids, 'new')).toEqual([...ids.slice(1), 'new']);
  expect(withDismissed(['a', 'b', 'a'], 'a')).toEqual(['b', 'a']);
});
