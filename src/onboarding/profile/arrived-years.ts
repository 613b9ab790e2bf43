/** The earliest year of arriving in Australia that can be chosen. */
export const ARRIVED_FROM = 1990;

/** Newest first. */
export const arrivedYears = (today = new Date()): number[] =>
  Array.from({ length: today.getFullYear() - ARRIVED_FROM + 1 }, (_, index) => today.getFullYear() - index);

export const arrivedYearValid = (year: unknown, today = new Date()): year is number =>
  Number.isInteger(year) && (year as number) >= ARRIVED_FROM && (year as number) <= today.getFullYear();
