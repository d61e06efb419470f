/*
 * Pins the layout of time-based ids and checks that sorting them as text sorts them by time.
 */
import { expect, it } from 'vitest';
import { isDerivedId } from './derivedIds.ts';
import { timedId } from './timedId.ts';

// The all-f random goes to the earlier time of each pair, so order must come from the time; 1 ms
// sorts first only because its hex is zero-padded.
it('orders ids by their time, whatever is random in them, and takes none for a derived one', () => {
  const randoms = ['ffffffff-ffff-4fff-bfff-ffffffffffff', '00000000-0000-4000-8000-000000000000'];
  const times = ['1970-01-01T00:00:00.001Z', '2022-02-22T19:22:22.000Z', '2022-02-22T19:22:22.001Z', '2040-01-01'];
  const ids = times.map((time, index) => timedId(randoms[index % 2] ?? '', Date.parse(time)));
  expect(ids[1]).toBe('017f22e2-79b0-7000-8000-000000000000');
  expect(ids.toSorted()).toEqual(ids);
  expect(ids.some(isDerivedId)).toBe(false);
});
