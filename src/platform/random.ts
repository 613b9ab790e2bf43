/*
 * Draws random values and hashes text through expo-crypto; only the hash comes as a promise.
 */
import * as Crypto from 'expo-crypto';

export const randomUuid = (): string => Crypto.randomUUID();
export const randomBytes = (count: number): Uint8Array => Crypto.getRandomBytes(count);
/** SHA-256 as hexadecimal text. */
export const sha256 = (text: string): Promise<string> =>
  Crypto.digestStringAsync(Crypto.CryptoDigestAlgorithm.SHA256, text);
