import type { GroupBalances } from '@/core/groups/balances';
import type { SettlementTransferRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { isDone } from '@/money/settle-periods';
import { plural } from '@/money/text';
import { mapPeople, mapTransfers } from '../map/map-order';
import type { SettlePeople } from '../people';
import { totalSpentCents } from '../totals';

/** A settle-up as others get to see it. */
export type SettleShareModel = {
  isTrip: boolean;
  /** The days of the period. */
  title: string;
  balances: GroupBalances;
  transfers: readonly SettlementTransferRecord[];
  who: SettlePeople;
};

type Parts = Pick<SettleShareModel, 'isTrip' | 'title'>;

export const shareKicker = ({ isTrip, title }: Parts) => `${isTrip ? 'TRIP' : 'HOUSE'} · ${title}`;

const spent = ({ balances, who }: SettleShareModel) =>
  `${formatCents(totalSpentCents(balances), who.currency)} spent`;

type Transfers = Pick<SettleShareModel, 'transfers'>;

const paidOf = ({ transfers }: Transfers) =>
  transfers.filter(({ status }) => status === 'paid' || status === 'received');

/** Who still has to pay; who has paid once nobody has to; else what was only put off. */
export function sharePayments(model: Transfers) {
  const left = model.transfers.filter((transfer) => !isDone(transfer));
  const paid = paidOf(model);
  return left.length ? left : paid.length ? paid : model.transfers;
}

/** Nobody has to pay any more, and somebody has. */
export const isPaidUp = (model: Transfers) => model.transfers.every(isDone) && paidOf(model).length > 0;

export function shareTitle(model: Transfers): string {
  if (isPaidUp(model)) return 'Who paid whom';
  return sharePayments(model).some(isDone) ? 'Who owes whom' : 'Who pays whom';
}

/** "3 payments", "2 of 3 payments left" */
function payments(model: SettleShareModel): string {
  const shown = sharePayments(model);
  const [count, all] = [mapTransfers(shown).length, mapTransfers(model.transfers).length];
  return count < all && !shown.some(isDone)
    ? `${count} of ${plural(all, 'payment')} left`
    : plural(count, 'payment');
}

/** "$1,240.00 spent · 4 people · 3 payments" */
export const shareSubline = (model: SettleShareModel) =>
  [spent(model), plural(model.balances.size, 'person', 'people'), payments(model)].join(' · ');

/** The same content for places that take no picture. */
export function shareCopyText(model: SettleShareModel): string {
  const { isTrip, title, who } = model;
  return [
    `${shareTitle(model)} · ${isTrip ? 'Trip' : 'House'} ${title}`,
    ...mapTransfers(sharePayments(model)).map(
      ({ from, to, cents }) => `${who.name(from)} → ${who.name(to)} ${formatCents(cents, who.currency)}`,
    ),
    `${spent(model)} · ${payments(model)}`,
  ].join('\n');
}

/** The photos that the picture shows. */
export const sharePhotos = (model: SettleShareModel): string[] => [
  ...new Set(
    mapPeople(mapTransfers(sharePayments(model))).flatMap((userId) => model.who.photo(userId) ?? []),
  ),
];
