/*
 * Compares the hasher with Node's own SHA-256, for inputs given whole and in chunks.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { Sha256Hasher, sha256Hex } from './Sha256Hasher';

const expected = (bytes: Uint8Array) => createHash('sha256').update(bytes).digest('hex');
/**
 * Values wrap at 256, as the array holds bytes: index 37 gives 259, stored as 3.
 */
const bytes = Uint8Array.from({ length: 1000 }, (_, index) => index * 7);

// The lengths lie around the edges of the padding: 55 bytes still share a block with the marker
// and the length, 56 don't; 119 and 120 repeat this one block later.
it.each([0, 1, 55, 56, 63, 64, 65, 119, 120, 1000])('hashes %i bytes as Node does', (length) => {
  expect(sha256Hex(bytes.subarray(0, length))).toBe(expected(bytes.subarray(0, length)));
});

it.each([1, 63, 64, 65])('gives the same hash for chunks of %i bytes', (size) => {
  const hasher = new Sha256Hasher();
  for (let at = 0; at < bytes.length; at += size) hasher.update(bytes.subarray(at, at + size));
  expect(hasher.digestHex()).toBe(expected(bytes));
  // A second digest must not pad again.
  expect(hasher.digestHex()).toBe(expected(bytes));
  expect(() => hasher.update(bytes)).toThrow('after digestHex');
});
