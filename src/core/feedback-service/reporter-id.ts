import type { KeyValueStore } from '@/platform/plain-store';

export const REPORTER_ID_KEY = 'hovi.rilva.reporterId';

/** An anonymous name of this installation, not of its user. */
const isReporterId = (text: unknown): text is string =>
  typeof text === 'string' && /^r_[0-9a-f]{32}$/.test(text);

function makeReporterId(bytes: Uint8Array): string {
  if (bytes.length !== 16) throw new Error('reporter id needs 16 bytes');
  return `r_${Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}

type Store = Pick<KeyValueStore, 'getItem' | 'setItem'>;
const lookups = new Map<Store, Promise<string>>();

/** The stored id, or a new one; callers at the same moment share one lookup, so never two ids are made. */
export function getReporterId(
  storage: Store,
  randomBytes: (count: number) => Uint8Array | Promise<Uint8Array>,
): Promise<string> {
  const running = lookups.get(storage);
  if (running) return running;
  const lookup = find(storage, randomBytes).finally(() => lookups.delete(storage));
  lookups.set(storage, lookup);
  return lookup;
}

async function find(storage: Store, randomBytes: (count: number) => Uint8Array | Promise<Uint8Array>) {
  const stored = await storage.getItem(REPORTER_ID_KEY).catch(() => null);
  if (isReporterId(stored)) return stored;
  const made = makeReporterId(await randomBytes(16));
  await storage.setItem(REPORTER_ID_KEY, made).catch(() => {});
  return made;
}
