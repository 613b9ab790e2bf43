import type { Keychain } from '@/platform/keychain';
import {
  createSecureSessionStorage,
  INSTALL_MARKER,
  parsePointer,
  splitForSecureStore,
} from './session-storage';

/** A phone's two stores; operations on the keychain can be made to fail. */
function phone(stored: { keychain?: Record<string, string>; plain?: Record<string, string> } = {}) {
  const keychain = new Map(Object.entries(stored.keychain ?? {}));
  const plain = new Map(Object.entries(stored.plain ?? {}));
  const broken = { get: false, set: false };
  const secure: Keychain = {
    get: async (key) => {
      if (broken.get) throw new Error('keychain');
      return keychain.get(key) ?? null;
    },
    set: async (key, value) => {
      if (broken.set) throw new Error('keychain');
      keychain.set(key, value);
    },
    remove: async (key) => void keychain.delete(key),
  };
  const legacy = {
    getItem: async (key: string) => plain.get(key) ?? null,
    setItem: async (key: string, value: string) => void plain.set(key, value),
    removeItem: async (key: string) => void plain.delete(key),
  };
  /** The app starts anew on the same phone. */
  const start = () => createSecureSessionStorage({ secure, legacy, chunkBytes: 4 });
  return { keychain, plain, broken, start };
}
const installed = { [INSTALL_MARKER]: '1' };

test.each([
  ['', ['']],
  ['abcd', ['abcd']],
  ['abcde', ['abcd', 'e']],
  ['abcé', ['abc', 'é']],
  ['ab€d', ['ab', '€d']],
  ['a🏠b', ['a', '🏠', 'b']],
])('%j is cut between characters', (text, chunks) => {
  expect(splitForSecureStore(text, 4)).toEqual(chunks);
});

test.each(['a:0', 'c:1', 'a:1x', 'a:', '', null])('%j points to nothing', (text) => {
  expect(parsePointer(text)).toBeNull();
});

test('a session outlives the run, and each write leaves only its own chunks', async () => {
  const { start, keychain, plain } = phone();
  await start().setItem('k', 'first session');
  await start().setItem('k', 'second');
  expect(Object.fromEntries(keychain)).toEqual({ 'k.ptr': 'b:2', 'k.b.0': 'seco', 'k.b.1': 'nd' });
  expect(Object.fromEntries(plain)).toEqual(installed);
  expect(await start().getItem('k')).toBe('second');
  await start().removeItem('k');
  expect(keychain.size).toBe(0);
});

test('calls on one key run in their order', async () => {
  const storage = phone().start();
  const calls = [
    storage.setItem('k', 'one'),
    storage.getItem('k'),
    storage.removeItem('k'),
    storage.getItem('k'),
  ];
  expect(await Promise.all(calls)).toEqual([undefined, 'one', undefined, null]);
});

test('a session left by an earlier installation signs nobody in', async () => {
  const { start, keychain } = phone({ keychain: { 'k.ptr': 'a:1', 'k.a.0': 'old' } });
  expect(await start().getItem('k')).toBeNull();
  expect(keychain.size).toBe(0);
});

test('a session that an older version kept in the plain store moves to the keychain', async () => {
  const { start, keychain, plain, broken } = phone({ plain: { k: 'old', ...installed } });
  broken.set = true;
  expect(await start().getItem('k')).toBe('old');
  expect(plain.has('k')).toBe(true);
  broken.set = false;
  expect(await start().getItem('k')).toBe('old');
  expect([plain.has('k'), keychain.get('k.ptr')]).toEqual([false, 'a:1']);
});

test('tokens never go to the plain store, and a failed write leaves no older session', async () => {
  const { start, plain, broken } = phone({ plain: installed });
  const storage = start();
  await storage.setItem('k', 'old');
  broken.set = true;
  await storage.setItem('k', 'new');
  expect(await storage.getItem('k')).toBe('new');
  expect(Object.fromEntries(plain)).toEqual(installed);
  expect(await start().getItem('k')).toBeNull();
});

test('an incomplete or unreadable session reads as none, for this time', async () => {
  const { start, keychain, broken } = phone({
    keychain: { 'k.ptr': 'a:2', 'k.a.0': 'half' },
    plain: installed,
  });
  const storage = start();
  expect(await storage.getItem('k')).toBeNull();
  keychain.set('k.a.1', ' way');
  broken.get = true;
  expect(await storage.getItem('k')).toBeNull();
  broken.get = false;
  expect(await storage.getItem('k')).toBe('half way');
});
