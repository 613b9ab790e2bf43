// The real thing, from Node: ids made on the phone must differ.
jest.mock('expo-crypto', () => {
  const { createHash, randomBytes, randomUUID } = jest.requireActual('node:crypto');
  return {
    CryptoDigestAlgorithm: { SHA256: 'sha256' },
    randomUUID,
    getRandomBytes: (count) => new Uint8Array(randomBytes(count)),
    digestStringAsync: async (_algorithm, text) => createHash('sha256').update(text).digest('hex'),
  };
});
