/*
 * Holds the typed amounts in the trip description to the demo data behind the chips, and pins one
 * settling payment.
 */
import { ADDED_CHIPS, personName } from '@/first-run/demo';
import { money } from '@/first-run/story-kit';
import { PICTURES } from './pictures';

test('what is read out of the trip has the amounts that are drawn', () => {
  for (const { by, short, cents } of ADDED_CHIPS) {
    expect(PICTURES.trip).toContain(`${personName(by)} added ${short}, ${money(cents)}.`);
  }
  expect(PICTURES.settle).toContain('You pay Kelu $148.75.');
});
