/*
 * Pins down how trip dates and failed invitations are worded, with a fixed today so that the
 * results don't depend on the clock.
 */
import {
  failedInvitesNotice,
  fromCellLabel,
  postmark,
  stampDates,
  tripDayCount,
  untilCellLabel,
} from './date-words';

const TODAY = '2025-03-01';

// The year is left out only while it is this year's: the January 2026 trip names it once, and the
// one across New Year names it on both sides.
test.each([
  ['2025-03-07', null, 'From Fri 7 Mar'],
  ['2025-03-07', '2025-03-07', 'Fri 7 Mar'],
  ['2025-03-07', '2025-03-09', 'Fri 7 – Sun 9 Mar'],
  ['2025-03-30', '2025-04-02', 'Sun 30 Mar – Wed 2 Apr'],
  ['2026-01-10', '2026-01-12', 'Sat 10 – Mon 12 Jan 2026'],
  ['2025-12-30', '2026-01-02', 'Tue 30 Dec 2025 – Fri 2 Jan 2026'],
])('a stamp from %s until %s reads %s', (start, end, text) => {
  expect(stampDates(start, end, TODAY)).toBe(text);
});

test('the dates of a trip in the making', () => {
  expect([fromCellLabel(TODAY, TODAY), untilCellLabel(null, TODAY)]).toEqual(['Today', null]);
  expect(tripDayCount(TODAY, TODAY)).toBe(1);
  expect(postmark('2025-03-07')).toEqual({ day: '7 MAR', year: '2025' });
});

// One failure out of one still gives the name, because the general wording needs more than one
// invitation.
test('those who could not be invited are named, unless nobody could', () => {
  expect(failedInvitesNotice([], 3)).toBeNull();
  expect(failedInvitesNotice(['Ana'], 1)).toBe('Couldn’t invite Ana. Try again from the trip.');
  expect(failedInvitesNotice(['Ana', 'Ben', 'Cai'], 4)).toBe(
    'Couldn’t invite Ana, Ben or Cai. Try again from the trip.',
  );
  expect(failedInvitesNotice(['Ana', 'Ben'], 2)).toBe('Couldn’t send the invites. Try again from the trip.');
});
