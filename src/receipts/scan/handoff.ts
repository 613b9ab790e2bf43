/** Carries a read photo from the scanner to the expense form: it is too large for an address. */
import type { LateFill, PhotoFailure, PhotoFill, ScanSnapshot } from '../records';

export type ScanHandoff = {
  photo: { uri: string; base64: string | null };
  fill: PhotoFill | null;
  failure: PhotoFailure | null;
  snapshot: ScanSnapshot | null;
  /** Better lines under way. */
  later: Promise<LateFill> | null;
};

const handoffs = new Map<string, ScanHandoff>();
let count = 0;

/** Answers the key under which the form finds it. */
export function putScanHandoff(handoff: ScanHandoff): string {
  count += 1;
  const key = `${Date.now().toString(36)}-${count}`;
  handoffs.set(key, handoff);
  return key;
}

export const scanHandoff = (key: string | null | undefined): ScanHandoff | null =>
  (key && handoffs.get(key)) || null;

export function releaseScanHandoff(key: string | null | undefined): void {
  if (key) handoffs.delete(key);
}
