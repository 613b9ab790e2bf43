import type { SettlementTransferRecord } from '@/core/records';
import { toCents } from '@/money/money';
import { textOrder } from '@/money/text';

/** A payment of a settle-up, in the money map. */
export type MapTransfer = { from: string; to: string; cents: number };

const MAP_MAX_PEOPLE = 8;

/** The largest first; what one person pays another in several payments is one arrow. */
export function mapTransfers(
  transfers: readonly Pick<SettlementTransferRecord, 'from_user' | 'to_user' | 'amount'>[],
): MapTransfer[] {
  const merged = new Map<string, MapTransfer>();
  for (const { from_user: from, to_user: to, amount } of transfers) {
    const key = `${from} ${to}`;
    merged.set(key, { from, to, cents: toCents(amount) + (merged.get(key)?.cents ?? 0) });
  }
  return [...merged]
    .sort(([one, a], [other, b]) => b.cents - a.cents || textOrder(one, other))
    .map(([, transfer]) => transfer);
}

/** Who gets the most stands at the top, and each payer near those they pay, so that few arrows cross. */
export function mapOrder(transfers: readonly MapTransfer[]): { payers: string[]; receivers: string[] } {
  const received = sums(transfers, ({ to }) => to);
  const receivers = [...received.keys()].sort(
    (a, b) => received.get(b)! - received.get(a)! || textOrder(a, b),
  );
  const rank = new Map(receivers.map((id, index) => [id, index]));
  const paid = sums(transfers, ({ from }) => from);
  const pull = sums(
    transfers,
    ({ from }) => from,
    ({ to, cents }) => rank.get(to)! * cents,
  );
  const meanRank = (id: string) => (paid.get(id) ? pull.get(id)! / paid.get(id)! : 0);
  const payers = [...paid.keys()].sort(
    (a, b) => meanRank(a) - meanRank(b) || paid.get(b)! - paid.get(a)! || textOrder(a, b),
  );
  return { payers, receivers };
}

/** Everybody once, in the order of appearance. */
export const mapPeople = (transfers: readonly MapTransfer[]): string[] => [
  ...new Set(transfers.flatMap(({ from, to }) => [from, to])),
];

export const canDrawMap = (transfers: readonly MapTransfer[]) =>
  transfers.length > 0 && mapPeople(transfers).length <= MAP_MAX_PEOPLE;

function sums(
  transfers: readonly MapTransfer[],
  keyOf: (transfer: MapTransfer) => string,
  amountOf = ({ cents }: MapTransfer) => cents,
): Map<string, number> {
  const totals = new Map<string, number>();
  for (const transfer of transfers) {
    const key = keyOf(transfer);
    totals.set(key, (totals.get(key) ?? 0) + amountOf(transfer));
  }
  return totals;
}
