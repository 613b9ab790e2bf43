import type { GroupBalances } from '@/core/groups/balances';
import type { SettlementTransferRecord } from '@/core/records';
import { formatCents, formatMoney } from '@/money/money';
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
  const { length } = model.transfers;
  return shown.length < length && !shown.some(isDone)
    ? `${shown.length} of ${plural(length, 'payment')} left`
    : plural(shown.length, 'payment');
}

/** "$1,240.00 spent · 4 people · 3 payments" */
export const shareSubline = (model: SettleShareModel) =>
  [spent(model), plural(model.balances.size, 'person', 'people'), payments(model)].join(' · ');

/** The same content for places that take no picture. */
export function shareCopyText(model: SettleShareModel): string {
  const { isTrip, title, who } = model;
  return [
    `${shareTitle(model)} · ${isTrip ? 'Trip' : 'House'} ${title}`,
    ...sharePayments(model).map(
      ({ from_user, to_user, amount }) =>
        `${who.name(from_user)} → ${who.name(to_user)} ${formatMoney(amount, who.currency)}`,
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
