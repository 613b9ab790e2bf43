import type { GroupRecord, SettlementRecord } from '@/core/records';

/** What Home shows of features that are still to come. */
export type LedgerBalance = { friendId: string; cents: number; since: string | null };
export const fetchLedgerSummary = async (): Promise<LedgerBalance[]> => [];
export const fetchOpenSettlement = async (_houseId: string): Promise<SettlementRecord | null> => null;
export type HouseAlertRecord = { id: string };
export const fetchAlerts = async (_houseId: string, _limit: number): Promise<HouseAlertRecord[]> => [];
export const countActiveAlerts = async (_houseId: string): Promise<number> => 0;
export const tripPhase = (_trip: GroupRecord, _today: string): 'planning' | 'active' | 'ended' => 'ended';
export const tripProgress = (
  _trip: GroupRecord,
  _today: string,
): { elapsed: number; total: number | null } => ({
  elapsed: 1,
  total: null,
});
