import type { SettlementRecord } from '@/core/records';

const PAYID_MIN = 3;
export const PAYID_MAX = 100;

/** As it is compared and stored. */
export const cleanPayId = (text: string) => text.trim();

/** What to say about a typed PayID; null when it may be saved, or when there is none. */
export function payIdProblem(text: string): string | null {
  const payId = cleanPayId(text);
  if (!payId) return null;
  if (/[\r\n\t]/.test(payId)) return 'Keep it on one line.';
  if (payId.length < PAYID_MIN) return 'That’s too short for a PayID.';
  if (payId.length > PAYID_MAX) return `Keep it under ${PAYID_MAX} characters.`;
  return null;
}

/** Whom the viewer pays in these settle-ups. */
export const payeesOf = (
  viewer: string,
  settlements: readonly (Pick<SettlementRecord, 'settlement_transfers'> | null)[],
): string[] => [
  ...new Set(
    settlements
      .flatMap((settlement) => settlement?.settlement_transfers ?? [])
      .filter(({ from_user, to_user }) => from_user === viewer && to_user !== viewer)
      .map(({ to_user }) => to_user),
  ),
];
