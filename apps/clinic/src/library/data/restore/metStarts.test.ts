/*
 * Runs `metStartsOf` on a test database together with the small stored values of earlier builds,
 * and checks which starts are compared with which. Each test has a database and a user of its own,
 * so nothing met in one is known in the next.
 */
import { Schema } from '@powersync/common';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { persistedUser$ } from '#/library/storage/persisted';
import { openTestDatabase } from '#test/openTestDatabase';
import { metStartsOf } from './metStarts';

let powersync: Awaited<ReturnType<typeof openTestDatabase>>['powersync'];
let userId = '';
let users = 0;
beforeEach(async () => {
  ({ powersync } = await openTestDatabase());
  userId = `user-${++users}`;
});
afterEach(() => powersync.close());

/** Where builds keep the starts that know no table for them. */
const former$ = () => persistedUser$<string[]>(userId, 'serverStarts', []);
/** Meets these starts one after the other; returns what each was compared with. */
const meet = async (...starts: string[]) => {
  const compared: Record<string, string[]> = {};
  for (const start of starts) {
    // Asked for anew each time, so that a repeated start is recognised by the table and not by
    // `current`.
    await metStartsOf(powersync, userId)(start, async (known) => {
      compared[start] = known;
    });
  }
  return compared;
};

it('compares each new start with those before it, and none twice', async () => {
  expect(await meet('a', 'b', 'b', 'c', 'a', 'b')).toEqual({ b: ['a'], c: ['b', 'a'] });
});

it('waits for no download when it meets the same start again, as when somebody signs out', async () => {
  const meetStart = metStartsOf(powersync, userId);
  await meetStart('a', async () => {});
  let end = () => {};
  const isOver = new Promise<void>((resolve) => {
    end = resolve;
  });
  // Holds the database until `end` is called: a second meeting that touched it would wait for
  // ever.
  const download = powersync.writeLock(() => isOver);
  await meetStart('a', async () => {});
  end();
  await download;
});

it('still knows them when small values were lost with the power, and a tab with an earlier build was open', async () => {
  await meet('a', 'b', 'c');
  former$().set(['a']);
  await powersync.updateSchema(new Schema({}));
  // Both 'c' and the full order come from the table, as the stored list has only 'a' left.
  expect(await meet('c', 'd')).toEqual({ d: ['c', 'b', 'a'] });
});

it('takes over what an earlier build has met, also beside it, and tells it of its own', async () => {
  former$().set(['b', 'a']);
  expect(await meet('b', 'c')).toEqual({ c: ['b', 'a'] });
  // An earlier build beside this one meets 'd', which the table doesn't have.
  former$().set(['d', ...former$().peek()]);
  expect(await meet('e')).toEqual({ e: ['d', 'c', 'b', 'a'] });
  expect(former$().peek()).toEqual(['e', 'd', 'c', 'b', 'a']);
});

it('meets a start anew whose comparison failed', async () => {
  await meet('a');
  const compare = vi.fn().mockRejectedValueOnce(new Error('No network'));
  const meetStart = metStartsOf(powersync, userId);
  await expect(meetStart('b', compare)).rejects.toThrow('No network');
  // The failed comparison left 'b' out of the table, so it is compared again.
  await meetStart('b', compare);
  expect(compare).toHaveBeenCalledTimes(2);
});
