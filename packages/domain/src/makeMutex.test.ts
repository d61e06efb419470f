/*
 * Checks that work handed to a mutex runs in turn, that a failure stays with its caller, and that
 * idle keys are dropped. The work from `makeWork` logs into a shared list, so the order of its
 * entries is the evidence.
 */
import { expect, it, vi } from 'vitest';
import { makeKeyedMutex, makeMutex } from './makeMutex.ts';

/** Notes when work begins and ends. */
const makeWork = () => {
  const seen: string[] = [];
  const work =
    (name: string, outcome: () => string = () => name) =>
    async () => {
      seen.push(`${name} begins`);
      // Without this pause even overlapping work would log in order, and the tests would prove
      // nothing.
      await Promise.resolve();
      seen.push(`${name} ends`);
      return outcome();
    };
  return { seen, work };
};

const fail = (): never => {
  throw new Error('no network');
};

it('runs one after the other, also after a failure, and tells each caller their own outcome', async () => {
  const inTurn = makeMutex();
  const { seen, work } = makeWork();
  const outcomes = await Promise.allSettled([inTurn(work('one')), inTurn(work('two', fail)), inTurn(work('three'))]);

  expect(seen).toEqual(['one begins', 'one ends', 'two begins', 'two ends', 'three begins', 'three ends']);
  expect(outcomes).toMatchObject([{ value: 'one' }, { reason: { message: 'no network' } }, { value: 'three' }]);
});

it('keeps nobody waiting for another key, and forgets keys that nobody uses', async () => {
  const inTurn = makeKeyedMutex();
  const { seen, work } = makeWork();
  const set = vi.spyOn(Map.prototype, 'set');
  const first = inTurn('x', work('x1'));
  // The map is hidden in a closure; the spy finds it as the `this` of the first `set`.
  const [lastTurns] = set.mock.contexts as Map<string, unknown>[];
  set.mockRestore();
  await Promise.allSettled([first, inTurn('y', work('y1', fail)), inTurn('x', work('x2'))]);

  expect(seen.slice(0, 3)).toEqual(['x1 begins', 'y1 begins', 'x1 ends']);
  // The key is deleted slightly after the caller has the outcome, hence the wait.
  await vi.waitFor(() => expect(lastTurns?.size).toBe(0));
  expect(await inTurn('x', work('x3'))).toBe('x3');
});
