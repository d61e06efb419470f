/*
 * Compares the digests with those of Node's crypto, for lengths around the borders of a block and
 * its padding.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { makeSha256 } from './makeSha256';

it.each([0, 1, 55, 56, 63, 64, 65, 119, 120, 200_001])('digests %i bytes, however they are cut', (length) => {
  const bytes = Uint8Array.from({ length }, (_, index) => index * 7 + (index >> 8));
  const expected = createHash('sha256').update(bytes).digest('hex');
  // These sizes make pieces that fill a block exactly, straddle two or span many.
  for (const size of [length || 1, 64, 61, 1000]) {
    const hash = makeSha256();
    for (let from = 0; from < length; from += size) hash.update(bytes.subarray(from, from + size));
    expect(hash.digest()).toBe(expected);
  }
});
