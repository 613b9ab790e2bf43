import { ask } from '@/core/backend/ask';
import type { GroupRecord, SettlementRecord } from '@/core/records';
import { addDays } from '@/money/dates';
import { inclusiveDays } from '@/money/days-away';

// A seam: each of these goes to its own feature as soon as that offers it.

export type LedgerBalance = { friendId: string; cents: number; since: string | null };

export async function fetchLedgerSummary(): Promise<LedgerBalance[]> {
  type Row = { friend_id: string; cents: number | string; since: string | null };
  const rows = (await ask<Row[] | null>('personal_ledger_summary')) ?? [];
  return rows.map(({ friend_id, cents, since }) => ({ friendId: friend_id, cents: Number(cents), since }));
}

export const fetchOpenSettlement = async (_houseId: string): Promise<SettlementRecord | null> => null;

export type HouseAlertRecord = { id: string };
export const fetchAlerts = async (_houseId: string, _limit: number): Promise<HouseAlertRecord[]> => [];
export const countActiveAlerts = async (_houseId: string): Promise<number> => 0;

export function tripPhase({ status, settings }: GroupRecord, today: string): 'planning' | 'active' | 'ended' {
  if (status !== 'active' || (settings.end_date && addDays(settings.end_date, 1) <= today)) return 'ended';
  return settings.start_date && settings.start_date > today ? 'planning' : 'active';
}

export function tripProgress({ settings, created_at }: GroupRecord, today: string) {
  const start = settings.start_date ?? created_at.slice(0, 10);
  const elapsed = inclusiveDays(start, today);
  if (!settings.end_date) return { elapsed, total: null };
  const total = inclusiveDays(start, settings.end_date);
  return { elapsed: Math.min(elapsed, total), total };
}
