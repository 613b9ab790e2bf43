import { ask } from '@/core/backend/ask';
import type { SettlementRecord } from '@/core/records';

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
