/** Worth about the same everywhere, each a round number. */
const USUAL_CENTS: Readonly<Record<string, number>> = {
  EUR: 30_00,
  FJD: 75_00,
  GBP: 25_00,
  IDR: 500_000_00,
  INR: 3_000_00,
  JPY: 5_000_00,
  MYR: 150_00,
  NPR: 5_000_00,
  THB: 1_000_00,
  USD: 30_00,
  VND: 1_000_000_00,
};

/** From this amount on everybody on a trip hears of an expense, unless the trip has a limit of its own. */
export const usualAlertCents = (currency?: string | null): number => USUAL_CENTS[currency ?? ''] ?? 50_00;
