/*
 * Checks that ten million two-byte characters survive the round trip through BSON.
 */
import { deserialize } from 'bson';
import { expect, it } from 'vitest';
import { toBson } from './toBson.ts';

it('sends long lines whole', () => {
  const line = { data: 'س'.repeat(10_000_000) };
  expect(deserialize(toBson(line)).data.length).toBe(line.data.length);
});
