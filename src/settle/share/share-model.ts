import type { GroupBalances } from '@/core/groups/balances';
import type { SettlementTransferRecord } from '@/core/records';
import { formatCents, formatMoney } from '@/money/money';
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

/** "$1,240.00 spent · 4 people · 3 payments" */
export const shareSubline = (model: SettleShareModel) =>
  [
    spent(model),
    plural(model.balances.size, 'person', 'people'),
    plural(model.transfers.length, 'payment'),
  ].join(' · ');

/** The same content for places that take no picture. */
export function shareCopyText(model: SettleShareModel): string {
  const { isTrip, title, transfers, who } = model;
  return [
    `Who pays whom · ${isTrip ? 'Trip' : 'House'} ${title}`,
    ...transfers.map(
      ({ from_user, to_user, amount }) =>
        `${who.name(from_user)} → ${who.name(to_user)} ${formatMoney(amount, who.currency)}`,
    ),
    `${spent(model)} · ${plural(transfers.length, 'payment')}`,
  ].join('\n');
}

/** The photos that the picture shows. */
export const sharePhotos = (model: SettleShareModel): string[] => [
  ...new Set(mapPeople(mapTransfers(model.transfers)).flatMap((userId) => model.who.photo(userId) ?? [])),
];
