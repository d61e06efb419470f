import { createPublicKey, verify } from 'node:crypto';
import type { JWK } from 'jose';
import type { CborValue } from './readCbor.ts';

/**
 * COSE numbers of the signature algorithms that are offered to authenticators, the preferred one first: ES256, EdDSA,
 * RS256.
 */
export const SIGNATURE_ALGORITHMS = [-7, -8, -257] as const;

const text = (value: CborValue | undefined): string => {
  if (!Buffer.isBuffer(value)) throw new TypeError('The public key is incomplete');
  return value.toString('base64url');
};

/** An authenticator's COSE key as a JWK, in which form it is stored; throws for an algorithm that was not offered. */
export const readPublicKey = (key: CborValue): JWK => {
  const read = (label: number) => (key instanceof Map ? key.get(label) : undefined);
  switch (read(3)) {
    case -7:
      return { kty: 'EC', crv: 'P-256', x: text(read(-2)), y: text(read(-3)) };
    case -8:
      return { kty: 'OKP', crv: 'Ed25519', x: text(read(-2)) };
    case -257:
      return { kty: 'RSA', n: text(read(-1)), e: text(read(-2)) };
    default:
      throw new TypeError('The public key has an unknown algorithm');
  }
};

export const isSignedBy = (key: JWK, data: Buffer, signature: Buffer): boolean =>
  verify(key.kty === 'OKP' ? null : 'sha256', data, createPublicKey({ key, format: 'jwk' }), signature);
