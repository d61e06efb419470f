import { setMaxListeners } from 'node:events';
import { setImmediate } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import type { Store } from '../../store/store.ts';
import { makeAlarm, wakeDevice } from './makeAlarm.ts';

let ended = new AbortController();
afterEach(() => {
  ended.abort();
  ended = new AbortController();
});

/** Devices whose streams note each time that they look for news. */
const openStreams = async (count: number) => {
  let commit = () => {};
  const store = {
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
      await alarm.wait(60_000);
    }
    alarm.end();
  };
  for (let number = 0; number < count; number++) void follow(`${number}`);
  looks.length = 0;
  return { store, looks, commit: () => commit() };
};

it('leaves time for requests while a hundred devices hear of what they all save', async () => {
  const { looks, commit } = await openStreams(100);
  const inEachTurn: number[] = [];
  for (let turn = 0; turn < 300; turn++) {
    const before = looks.length;
    commit();
    await setImmediate();
    inEachTurn.push(looks.length - before);
  }
  expect(Math.max(...inEachTurn)).toBe(1);

  looks.length = 0;
  commit();
  await vi.waitFor(() => expect(new Set(looks).size).toBe(100));
});

it('tells nobody else that a device has sent its changes', async () => {
  const { store, looks } = await openStreams(3);
  wakeDevice(store, '1');
  await setImmediate();
  expect(looks).toEqual(['1']);
});
