import { assetCurrentValue } from '@/money/asset-value';
import { formatMoney, toCents, toDollars } from '@/money/money';
import type { SharedAssetRecord } from './asset-data';

/** What a house and a leaving housemate owe each other, in currency units; positive amounts go to the housemate. */
export type HandoverReport = {
  /** What is open between them: expenses not settled yet, and payments still due. */
  balance: number;
  /** Their part of each shared thing, at what it is worth today. */
  buyOuts: { id: string; name: string; payout: number }[];
  total: number;
};

export function handoverReport(
  userId: string,
  balanceCents: number,
  assets: readonly SharedAssetRecord[],
  now = new Date(),
): HandoverReport {
  const buyOuts = assets.flatMap((asset) => {
    const payout = payoutOf(asset, userId, now);
    return payout > 0 ? [{ id: asset.id, name: asset.name, payout }] : [];
  });
  const payoutCents = buyOuts.reduce((sum, { payout }) => sum + toCents(payout), 0);
  return { balance: toDollars(balanceCents), buyOuts, total: toDollars(balanceCents + payoutCents) };
}

function payoutOf(asset: SharedAssetRecord, userId: string, now: Date): number {
  const rows = asset.asset_contributions ?? [];
  const own = rows.find(({ user_id }) => user_id === userId);
  const paid = rows.reduce((sum, { amount }) => sum + amount, 0);
  if (!own || paid <= 0) return 0;
  const value = assetCurrentValue(asset.price, asset.purchased_on, asset.life_months, now);
  return toDollars(toCents((own.amount / paid) * value));
}

type Labels = { houseName: string; name: string; currency: string };

/** The report as a message to the house. */
export function handoverText(report: HandoverReport, { houseName, name, currency }: Labels): string {
  const { balance, buyOuts, total } = report;
  const money = (amount: number) => formatMoney(Math.abs(amount), currency);
  return [
    `🏠 ${houseName} — handover for ${name}`,
    '',
    `Open balance: ${balance >= 0 ? 'house owes them' : 'they owe house'} ${money(balance)}`,
    ...buyOuts.map((buyOut) => `${buyOut.name} share buy-out: ${money(buyOut.payout)}`),
    '',
    `➡️ ${total >= 0 ? `House pays ${name}` : `${name} pays the house`} ${money(total)} total`,
    '',
    'via Hovi',
  ].join('\n');
}
