/*
 * Builds the spoken descriptions of the trip scenes once, at module load, mostly from the same
 * demo data that the frames draw.
 */
import {
  EXPENSES,
  expenseOf,
  personName,
  TRIP_CARD_NAME,
  TRIP_DAY,
  TRIP_DAYS,
  TRIP_NAME,
  TRIP_SPAN,
  thredboWhoWent,
  tripTotal,
  tripTransfers,
} from '@/first-run/demo';
import { money } from '@/first-run/story-kit';

const total = money(tripTotal());

function everyonePicture(): string {
  const rows = EXPENSES.map(
    ({ title, cents, by }) => `${title} ${money(cents)}, paid by ${by === 'you' ? 'you' : personName(by)}`,
  );
  const added = expenseOf('woolworths');
  return `The ${TRIP_NAME}, day ${TRIP_DAY} of ${TRIP_DAYS}, ${total} spent. ${rows.join('. ')}. ${personName(added.by)} added ${money(added.cents)} just now.`;
}

/**
 * Only the title and amounts follow the data. The names and the "3 of 4" are typed in, so they
 * need changing by hand if the demo does.
 */
function whoWentPicture(): string {
  const { title, cents } = expenseOf('thredbo');
  return `${title}, ${money(cents)}, paid by you. Split between 3 of 4 people: you, Lunda and Tavi pay ${money(thredboWhoWent().you)} each. Kelu stayed in.`;
}

/**
 * The user's own payment reads "You pay Kelu $148.75", anyone else's "pays". The end date and the
 * counts are typed.
 */
function settlePicture(): string {
  const payments = tripTransfers().map(
    ({ from, to, cents }) =>
      `${from === 'you' ? 'You pay' : `${personName(from)} pays`} ${personName(to)} ${money(cents)}`,
  );
  return `Trip ended 16 November 2026. ${total} spent, 4 expenses, 4 people. ${payments.join('. ')}.`;
}

/** What a screen reader says of the scenes. */
export const PICTURES = {
  trip: `${TRIP_CARD_NAME}, ${TRIP_SPAN}, day ${TRIP_DAY} of ${TRIP_DAYS}. Tavi added Woolworths, $118.60. Lunda added Caltex, $92.40. Kelu added Airbnb, $640.00.`,
  everyone: everyonePicture(),
  whoWent: whoWentPicture(),
  settle: settlePicture(),
};
