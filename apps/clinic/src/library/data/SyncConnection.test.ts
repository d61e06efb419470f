/*
 * Takes one `SyncConnection` through seven network states in a row, with a fake engine, a fake
 * `WebSocket` and a fake server that all read the shared variable `line`. Each call of `uses`
 * changes `line`, lets `chooseMethod` run to its end and returns the method that the engine was
 * last given. The order matters: every step starts from the method that the step before it left
 * behind.
 */
import { type CommonPowerSyncDatabase, SyncStreamConnectionMethod } from '@powersync/common';
import { expect, it, vi } from 'vitest';
import { SyncConnection } from './SyncConnection';

const { WEB_SOCKET, HTTP } = SyncStreamConnectionMethod;

type Line = 'passes all' | 'refuses sockets' | 'opens silent sockets' | 'is cut';

it('takes the stream over HTTP where requests pass and sockets do not, for as long as that is so', async () => {
  vi.useFakeTimers();
  let line: Line = 'passes all';
  class Socket {
    onopen = () => {};
    onmessage = () => {};
    onerror = () => {};
    constructor() {
      const isOpened = line === 'passes all' || line === 'opens silent sockets';
      // Delayed by a microtask, because whoever creates the socket can set its handlers only after
      // the constructor has returned.
      queueMicrotask(() => (isOpened ? this.onopen() : this.onerror()));
    }
    send() {
      if (line === 'passes all') this.onmessage();
    }
    close() {}
  }
  vi.stubGlobal('WebSocket', Socket);
  const engine = {
    method: undefined as SyncStreamConnectionMethod | undefined,
    get connected() {
      return line === 'passes all' || (line !== 'is cut' && this.method === HTTP);
    },
    connect: vi.fn(async (_: unknown, { connectionMethod }: { connectionMethod: SyncStreamConnectionMethod }) => {
      engine.method = connectionMethod;
    }),
  };
  /** Brings back what a restored server lacks: several tabs would all send the same thousands of rows. */
  const fetchCredentials = vi.fn();
  const connector = { fetchCredentials, uploadData: async () => {} };
  const askServer = async () => {
    if (line === 'is cut') throw new Error('Failed to fetch');
    return { endpoint: 'https://clinic.example' };
  };
  const database = engine as unknown as CommonPowerSyncDatabase;
  const connection = new SyncConnection(database, connector, () => false, askServer);
  await connection.connect();

  const uses = async (now: Line) => {
    line = now;
    // The engine tries again and again, and several tabs hear of it.
    const choices = [connection.chooseMethod(), connection.chooseMethod()];
    // The timers must run alongside, since `chooseMethod` first pauses on the faked clock.
    // `allSettled` takes the rejection that a cut line causes through `askServer`.
    await Promise.all([Promise.allSettled(choices), vi.runAllTimersAsync()]);
    return engine.method;
  };
  expect(await uses('passes all')).toBe(WEB_SOCKET);
  expect(await uses('is cut')).toBe(WEB_SOCKET);
  expect(await uses('refuses sockets')).toBe(HTTP);
  expect(await uses('is cut')).toBe(HTTP);
  expect(await uses('passes all')).toBe(WEB_SOCKET);
  expect(await uses('opens silent sockets')).toBe(HTTP);
  expect(await uses('opens silent sockets')).toBe(HTTP);
  // One from the start, then one for each change: to HTTP, back to sockets, to HTTP again.
  expect(engine.connect).toHaveBeenCalledTimes(4);
  expect(fetchCredentials).not.toHaveBeenCalled();
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
