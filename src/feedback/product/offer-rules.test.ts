/*
 * Checks when an offer counts as running, how its caption is put together and where a press on it
 * leads.
 */
import { isRunning, offerAction, offerCaption } from './offer-rules';

test('an offer runs until the end of its last day', () => {
  // Today is fixed at 5 March, so the dates around it test the day before, the last day itself and
  // the day after.
  const runs = (ends_on: string | null) => isRunning({ ends_on }, '2026-03-05');
  expect([runs(null), runs('2026-03-04'), runs('2026-03-05'), runs('2026-03-06')]).toEqual([
    true,
    false,
    true,
    true,
  ]);
});

test('its caption says where and until when, as far as known', () => {
  const offer = { merchant: 'Corner Books', availability: 'in_store', ends_on: '2026-03-05' };
  expect(offerCaption(offer)).toBe('Corner Books · In-store only · Until 5 March');
  // An availability without a label adds nothing, not even a separator.
  expect(offerCaption({ ...offer, availability: '?', ends_on: null })).toBe('Corner Books');
});

test.each([
  [{ details: ['More'], link_url: 'https://a.example' }, 'details'],
  [{ details: [], link_url: 'https://a.example' }, 'link'],
  [{ details: null, link_url: null }, null],
])('a press on %j leads to %s', (offer, action) => {
  expect(offerAction(offer)).toBe(action);
});
