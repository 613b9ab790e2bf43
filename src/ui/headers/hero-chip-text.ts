import { plural } from '@/money/text';

/** The chip under the Activity tab's figure: "Today · 3 expenses". */
export function activityChipText(label: string, count: number): string | undefined {
  return count > 0 ? `${label} · ${plural(count, 'expense')}` : undefined;
}

/** How many balances are owed to the user and how many the user owes; a positive one is owed to the user. */
export function ledgerCounts(balances: readonly number[]): { oweYou: number; youOwe: number } {
  return {
    oweYou: balances.filter((balance) => balance > 0).length,
    youOwe: balances.filter((balance) => balance < 0).length,
  };
}

/** The chip under the ledger's figure: "2 owe you · 3 you owe". */
export function ledgerChipText(oweYou: number, youOwe: number): string | undefined {
  const parts = [];
  if (oweYou > 0) parts.push(`${plural(oweYou, 'owes', 'owe')} you`);
  if (youOwe > 0) parts.push(`${youOwe} you owe`);
  return parts.join(' · ') || undefined;
}
