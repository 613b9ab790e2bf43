import type { Keychain } from '@/platform/keychain';
import type { KeyValueStore } from '@/platform/plain-store';

/** Keychains take short values only: the largest chunk, in UTF-8 bytes. */
const CHUNK_BYTES = 1800;
/** In the plain store: this installation has written to the keychain. Keychains can outlive an installation. */
export const INSTALL_MARKER = 'hovi:secure-session:v1';

type Slot = 'a' | 'b';
type Pointer = { slot: Slot; count: number };

/** Cuts a text into chunks that each hold whole characters; the empty text gives one empty chunk. */
export function splitForSecureStore(value: string, limit = CHUNK_BYTES): string[] {
  const chunks: string[] = [];
  let chunk = '';
  let bytes = 0;
  for (const character of value) {
    const code = character.codePointAt(0)!;
    const cost = code < 0x80 ? 1 : code < 0x800 ? 2 : code < 0x10000 ? 3 : 4;
    if (chunk && bytes + cost > limit) {
      chunks.push(chunk);
      chunk = '';
      bytes = 0;
    }
    chunk += character;
    bytes += cost;
  }
  return [...chunks, chunk];
}

export function parsePointer(text: string | null | undefined): Pointer | null {
  const [, slot, count] = /^([ab]):(\d+)$/.exec(text ?? '') ?? [];
  return slot && Number(count) > 0 ? { slot: slot as Slot, count: Number(count) } : null;
}

/**
 * Keeps the signed-in session in the keychain. A new value fills the slot that is not in use before the pointer
 * turns to it, so a readable value stands at every moment. No operation ever fails towards the client kit.
 */
export function createSecureSessionStorage({
  secure,
  legacy,
  chunkBytes = CHUNK_BYTES,
}: {
  secure: Keychain | null;
  /** The plain store, where older versions kept the session. */
  legacy: KeyValueStore;
  chunkBytes?: number;
}): KeyValueStore {
  if (!secure) return legacy;
  const cache = new Map<string, string | null>();
  const written = new Set<string>();
  const queues = new Map<string, Promise<unknown>>();
  let markerFound: Promise<boolean> | null = null;
  let markerWritten = false;

  const pointerKey = (key: string) => `${key}.ptr`;
  const chunkKey = (key: string, slot: Slot, index: number) => `${key}.${slot}.${index}`;
  const quietly = (work: Promise<unknown>) =>
    work.then(
      () => {},
      () => {},
    );

  /** One operation after the other on the same key. */
  function inTurn<T>(key: string, work: () => Promise<T>): Promise<T> {
    const result = (queues.get(key) ?? Promise.resolve()).then(work);
    queues.set(key, quietly(result));
    return result;
  }

  function wasInstalled(): Promise<boolean> {
    markerFound ??= legacy.getItem(INSTALL_MARKER).then(
      (marker) => marker !== null,
      () => true,
    );
    return markerFound;
  }

  async function removeChunks(key: string, { slot, count }: Pointer): Promise<void> {
    await Promise.all(
      Array.from({ length: count }, (_, index) => quietly(secure!.remove(chunkKey(key, slot, index)))),
    );
  }

  async function write(key: string, value: string): Promise<void> {
    if (!markerWritten) {
      if (!(await wasInstalled())) await legacy.setItem(INSTALL_MARKER, '1');
      markerWritten = true;
    }
    const old = parsePointer(await secure!.get(pointerKey(key)));
    const slot = old?.slot === 'a' ? 'b' : 'a';
    const chunks = splitForSecureStore(value, chunkBytes);
    for (const [index, chunk] of chunks.entries()) await secure!.set(chunkKey(key, slot, index), chunk);
    await secure!.set(pointerKey(key), `${slot}:${chunks.length}`);
    written.add(key);
    if (old) await removeChunks(key, old);
  }

  async function read(key: string): Promise<string | null> {
    const pointer = parsePointer(await secure!.get(pointerKey(key)));
    if (!pointer) return null;
    let value = '';
    for (let index = 0; index < pointer.count; index += 1) {
      const chunk = await secure!.get(chunkKey(key, pointer.slot, index));
      if (chunk === null) throw new Error('secure session: missing chunk');
      value += chunk;
    }
    return value;
  }

  async function clear(key: string): Promise<void> {
    const pointer = parsePointer(await secure!.get(pointerKey(key)).catch(() => null));
    await secure!.remove(pointerKey(key));
    if (pointer) await removeChunks(key, pointer);
  }

  /** Moves a copy that an older version left in the plain store; it goes only once the keychain has it. */
  async function migrate(key: string, copy: string): Promise<boolean> {
    try {
      await write(key, copy);
      if ((await read(key)) !== copy) return false;
      await legacy.removeItem(key);
      return true;
    } catch {
      return false;
    }
  }

  async function getItem(key: string): Promise<string | null> {
    const known = cache.get(key);
    if (known !== undefined) return known;
    try {
      const value = await read(key);
      if (value !== null) {
        if (written.has(key) || (await wasInstalled())) {
          cache.set(key, value);
          return value;
        }
        // Left by an earlier installation of the app.
        await quietly(clear(key));
      }
      const copy = await legacy.getItem(key);
      if (copy === null || (await migrate(key, copy))) cache.set(key, copy);
      return copy;
    } catch {
      return null;
    }
  }

  async function setItem(key: string, value: string): Promise<void> {
    try {
      await write(key, value);
    } catch {
      // Tokens never go to the plain store. The session lasts for this run, and no later one finds an older.
      await quietly(secure!.remove(pointerKey(key)));
    }
    cache.set(key, value);
    await quietly(legacy.removeItem(key));
  }

  async function removeItem(key: string): Promise<void> {
    cache.set(key, null);
    await Promise.all([quietly(clear(key)), quietly(legacy.removeItem(key))]);
  }

  return {
    getItem: (key) => inTurn(key, () => getItem(key)),
    setItem: (key, value) => inTurn(key, () => setItem(key, value)),
    removeItem: (key) => inTurn(key, () => removeItem(key)),
  };
}
