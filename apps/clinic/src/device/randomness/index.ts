import { type CryptoDigestAlgorithm, digest, getRandomValues, randomUUID } from 'expo-crypto';

/** Phones have no Web Crypto: writers and libraries get the part of it that makes ids. */
export const installRandomness = () => {
  const crypto = { ...globalThis.crypto };
  crypto.getRandomValues ??= getRandomValues as Crypto['getRandomValues'];
  crypto.randomUUID ??= randomUUID as Crypto['randomUUID'];
  crypto.subtle ??= {
    digest: (algorithm: CryptoDigestAlgorithm, data: BufferSource) => digest(algorithm, data),
  } as unknown as SubtleCrypto;
  globalThis.crypto = crypto;
};
