/*
 * Builds requests as a sync client writes them and checks how many of their buckets are read, on
 * both sides of `MOST_BUCKETS`, and that a text with too many values is refused before it is
 * parsed.
 */
import { expect, it } from 'vitest';
import { MOST_BUCKETS, readStreamRequest } from './readStreamRequest.ts';

const ask = (count: number, more: object = {}) => {
  const buckets = Array.from({ length: count }, (_, index) => ({ name: `clinic/members/${index}`, after: '7' }));
  // As the sync client writes it.
  const rest = { include_checksum: true, client_id: 'phone', parameters: {}, streams: { subscriptions: [] } };
  // `more` comes last, so a test can also replace the buckets.
  return readStreamRequest(Buffer.from(JSON.stringify({ buckets, ...rest, ...more })));
};

it.each([
  [0, 0, false],
  [MOST_BUCKETS - 1, MOST_BUCKETS - 1, false],
  [MOST_BUCKETS, MOST_BUCKETS, false],
  [MOST_BUCKETS + 1, MOST_BUCKETS, true],
  [8 * MOST_BUCKETS, MOST_BUCKETS, true],
])('reads of %i buckets %i, and knows whether there are more', (count, read, hasMore) => {
  const request = ask(count);
  expect(request).toMatchObject({ client_id: 'phone', hasMore });
  expect(request.buckets?.length).toBe(read);
  expect(request.buckets?.at(-1)?.name).toBe(read ? `clinic/members/${read - 1}` : undefined);
});

it('refuses what would take long to parse, wherever it stands', () => {
  expect(() => ask(1, { other: Array(1_000_000).fill([]) })).toThrow('so much');
  // These lists hold no closing brace, so nothing is cut off as surplus and the count of values
  // must refuse them.
  expect(() => ask(8 * MOST_BUCKETS, { buckets: Array(1_000_000).fill([]) })).toThrow('so much');
});
