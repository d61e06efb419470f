/*
 * Runs the alarm against a fake store whose commits the tests set off by hand. Each device loops
 * as a stream does: reset, look, name its scopes, wait. The shared list of looks then shows who
 * was woken, in which order, and how many in one turn of the event loop.
 */
import { setMaxListeners } from 'node:events';
import { setImmediate } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import { scopeNewsOf } from '../../store/scopeNews.ts';
import type { Store } from '../../store/store.ts';
import { makeAlarm, wakeDevice } from './makeAlarm.ts';

let ended = new AbortController();
afterEach(() => {
  // Aborting rings each alarm that still waits, so its loop ends instead of sitting out its
  // minute.
  ended.abort();
  ended = new AbortController();
});

/** Devices whose streams note each time that they look for news. The clinics take turns. */
const openStreams = async (count: number, clinics = ['clinic']) => {
  let commit = () => {};
  const store = {
    sqlite: { prepare: () => ({ pluck: () => ({ get: () => 1 }) }) },
    afterCommit: (listener: () => void) => {
      commit = listener;
      return () => {};
    },
  } as unknown as Store;
  const looks: string[] = [];
  const { signal } = ended;
  setMaxListeners(count, signal);
  const follow = async (device: string) => {
    const alarm = makeAlarm(store, device, signal);
    while (!signal.aborted) {
      alarm.reset();
      looks.push(device);
      alarm.waitFor(['everybody', clinics[Number(device) % clinics.length] as string]);
      await alarm.wait(60_000);
    }
    alarm.end();
  };
  for (let number = 0; number < count; number++) void follow(`${number}`);
  // Each loop has already run up to its first wait, as nothing before that yields; those first
  // looks don't count.
  looks.length = 0;
  const commitIn = (scope: string) => {
    scopeNewsOf(store).add(scope);
    commit();
  };
  return { store, looks, commitIn };
};

it('leaves time for requests while a hundred devices hear of what they all save', async () => {
  const { looks, commitIn } = await openStreams(100);
  const inEachTurn: number[] = [];
  for (let turn = 0; turn < 300; turn++) {
    const before = looks.length;
    commitIn('clinic');
    await setImmediate();
    inEachTurn.push(looks.length - before);
  }
  // Exactly one: 0 would mean that nobody woke, more that several devices shared a turn.
  expect(Math.max(...inEachTurn)).toBe(1);

  looks.length = 0;
  commitIn('clinic');
  await vi.waitFor(() => expect(new Set(looks).size).toBe(100));
});

it('wakes only those for whom there is news', async () => {
  const { looks, commitIn } = await openStreams(4, ['clinic', 'other clinic']);
  commitIn('clinic');
  await vi.waitFor(() => expect(looks).toEqual(['0', '2']));
  commitIn('a clinic without devices');
  commitIn('everybody');
  await vi.waitFor(() => expect(looks.slice(2)).toEqual(['0', '1', '2', '3']));
});

it('tells nobody else that a device has sent its changes', async () => {
  const { store, looks } = await openStreams(3);
  wakeDevice(store, '1');
  // One turn is enough, since this ring doesn't go through the queue that commits fill.
  await setImmediate();
  expect(looks).toEqual(['1']);
});
