import { toCents, toDollars } from './money';

/** What a shared thing is still worth when its price runs off evenly, month by month, over its life. */
export function assetCurrentValue(
  price: number,
  purchaseDate: string,
  lifeMonths: number,
  now = new Date(),
): number {
  // A bare day would be read as UTC midnight, which in the west is still the day (and maybe the month) before.
  const bought = new Date(
    /^\d{4}-\d{2}-\d{2}$/.test(purchaseDate) ? `${purchaseDate}T12:00:00` : purchaseDate,
  );
  // Bought by somebody further east, it may be of next month here.
  const months = (now.getFullYear() - bought.getFullYear()) * 12 + now.getMonth() - bought.getMonth();
  return toDollars(toCents(price * Math.min(1, Math.max(0, 1 - months / lifeMonths))));
}
