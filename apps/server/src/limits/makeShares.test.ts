/*
 * Checks how short pieces of work are shared out among keys, and that one that fails doesn't stop
 * those after it.
 */
import { setImmediate } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { makeShares } from './makeShares.ts';

afterEach(() => vi.restoreAllMocks());

it('answers the first at once, and lets others in between when somebody asks for hundreds', async () => {
  let now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
  const inShareOf = makeShares();
  const done: string[] = [];
  const ask = (key: string) =>
    inShareOf(key, () => {
      now += 4;
      done.push(key);
    });

  const flood = Promise.all(Array.from({ length: 100 }, () => ask('flood')));
  void ask('rana');
  // Three pieces of 4 ms use up flood's 10, so its fourth waits, while rana has a share of her
  // own. Pieces that needn't wait run before the call returns, so nothing is awaited before this.
  expect(done).toEqual(['flood', 'flood', 'flood', 'rana']);
  // One turn of the event loop is too short for the flood to go on.
  await setImmediate();
  void ask('sami');
  expect(done.slice(4)).toEqual(['sami']);
  await flood;
  expect(done).toHaveLength(102);
});

it('rejects only the work that failed, and goes on', async () => {
  const inShareOf = makeShares();
  const fail = inShareOf('rana', () => {
    throw new Error('disk full');
  });
  await expect(fail).rejects.toThrow('disk full');
  expect(await inShareOf('rana', () => 1)).toBe(1);
});
