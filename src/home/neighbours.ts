import type { SettlementRecord } from '@/core/records';

// A seam: each of these goes to its own feature as soon as that offers it.

export const fetchOpenSettlement = async (_houseId: string): Promise<SettlementRecord | null> => null;

export type HouseAlertRecord = { id: string };
export const fetchAlerts = async (_houseId: string, _limit: number): Promise<HouseAlertRecord[]> => [];
export const countActiveAlerts = async (_houseId: string): Promise<number> => 0;
