// A seam: house alerts go to the messages feature as soon as that offers them.

export type HouseAlertRecord = { id: string };
export const fetchAlerts = async (_houseId: string, _limit: number): Promise<HouseAlertRecord[]> => [];
export const countActiveAlerts = async (_houseId: string): Promise<number> => 0;
