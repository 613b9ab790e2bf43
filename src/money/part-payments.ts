/** Paying part of a transfer now and turning the rest into an IOU. */
import { formatMoney } from './money';

type QuickPick = { label: string; cents: number };

/** Round amounts, and half of what is owed, as far as they are less than all of it. */
export function quickPicks(owedCents: number, currency: string): QuickPick[] {
  const fixed = (units: number) => ({
    label: formatMoney(units, currency).replace(/\.00$/, ''),
    cents: units * 100,
  });
  const half = { label: 'Half', cents: Math.floor(owedCents / 2) };
  return [fixed(50), fixed(100), half, fixed(150)].filter((pick) => validPart(pick.cents, owedCents));
}

/** A part is more than nothing and less than what is owed. */
export function validPart(cents: number | null | undefined, owedCents: number): cents is number {
  return Number.isInteger(cents) && Number(cents) > 0 && Number(cents) < owedCents;
}

export function partSplit(nowCents: number, owedCents: number): { nowCents: number; iouCents: number } {
  return { nowCents, iouCents: owedCents - nowCents };
}

/** The cents of a typed amount such as "$1,000" or ".5"; null when it is none. */
export function parseCents(text: string): number | null {
  const typed = text.replace(/[\s$,]/g, '');
  const match = /^(\d*)(?:\.(\d{0,2}))?$/.exec(typed);
  if (!match || typed === '' || typed === '.') return null;
  const [, units = '', decimals = ''] = match;
  return Number(units) * 100 + Number(decimals.padEnd(2, '0'));
}
