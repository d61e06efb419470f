/*
 * Checks the decoder against the runtime's own for all 256 byte values.
 */
import { expect, it } from 'vitest';
import { decodeCp1256 } from './decodeCp1256';

it('reads every byte as Windows-1256 has it, however many there are', () => {
  // More than two pieces of 8192, so the joins are covered too.
  const bytes = Uint8Array.from({ length: 20_000 }, (_, index) => index % 256);
  expect(decodeCp1256(bytes)).toBe(new TextDecoder('windows-1256').decode(bytes));
});
