import { plural } from '@/money/text';

/** People in a new house, the user included. */
export const HEADCOUNT = { min: 2, max: 10, start: 4 } as const;

export const clampHeadcount = (count: number) =>
  Math.min(HEADCOUNT.max, Math.max(HEADCOUNT.min, Math.floor(count + 0.5)));

/** "Seat 2", "Seat 3" …: one for everybody besides the user. */
export const seatNames = (headcount: number) =>
  Array.from({ length: clampHeadcount(headcount) - 1 }, (_, index) => `Seat ${index + 2}`);

/** What turns so many seats into those of a headcount; seats are removed from the last one on. */
export function seatChanges(made: number, headcount: number): { add: string[]; remove: number } {
  const names = seatNames(headcount);
  return { add: names.slice(made), remove: Math.max(0, made - names.length) };
}

export const seatsWaitingLabel = (seats: number) => `${plural(seats, 'SEAT', 'SEATS')} WAITING`;

export const CODE_UNKNOWN = 'No house has that code. Codes last 24 hours, so ask for a fresh one.';

export const codeFoundLine = (atYourAddress: boolean) =>
  atYourAddress ? 'That’s the house at your address.' : 'Found it. Check it’s yours before you join.';

/** "1 Example Street · 4 in, 2 seats waiting" */
export function houseCardLine({
  address,
  people,
  seats,
}: {
  address: string | null | undefined;
  people: number;
  seats: number | null | undefined;
}): string {
  const street = address?.split(',')[0]?.trim();
  const inside = `${people} in${seats ? `, ${plural(seats, 'seat')} waiting` : ''}`;
  return street ? `${street} · ${inside}` : inside;
}
