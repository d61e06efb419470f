/*
 * Tests the client with workers, a registration and a container held in memory. `open` builds them
 * and returns `hear`, which plays a message from the worker to the page, while each worker's
 * `told` collects what the page sent it. The clock is fake, so timeouts of up to ten minutes pass
 * at once and leftover timers can be counted. Because promises still need a turn to run, tests
 * call `settle` before they look at messages sent after an `await`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createWebOtaClient, defaultScriptUrl, type WebOtaClientOptions } from './webOtaClient';

const ORIGIN = 'https://clinic.test';

/** A worker that notes what it is told. */
const makeWorker = (script = '/sw.js', state: ServiceWorkerState = 'activated') => {
  const told: Record<string, unknown>[] = [];
  const worker = Object.assign(new EventTarget(), {
    state,
    scriptURL: ORIGIN + script,
    postMessage: (message: Record<string, unknown>) => void told.push(message),
  });
  // Sets the state before the event, since the listener reads `worker.state` and not the event.
  const become = (next: ServiceWorkerState) => {
    worker.state = next;
    worker.dispatchEvent(new Event('statechange'));
  };
  return { worker, told, become };
};
type Worker = ReturnType<typeof makeWorker>;

type Workers = { controller?: Worker; active?: Worker; waiting?: Worker; next?: Worker };

const open = ({ controller, active, waiting, next }: Workers, options: WebOtaClientOptions = {}) => {
  const registered: string[] = [];
  const registration = {
    active: active?.worker ?? null,
    waiting: waiting?.worker ?? null,
    installing: null as Worker['worker'] | null,
    // Looking for a newer script fails in every test here, so `checkNow` must give its answer
    // despite that.
    update: () => Promise.reject(new Error('The server is away')),
  };
  const container = Object.assign(new EventTarget(), {
    controller: controller?.worker ?? null,
    getRegistration: async () => registration,
    register: async (script: string) => {
      registered.push(script);
      // The new worker appears as installing only once `register` is called, as in a channel
      // switch.
      registration.installing = next?.worker ?? null;
      return registration;
    },
  });
  const hear = (data: unknown) => container.dispatchEvent(new MessageEvent('message', { data }));
  const client = createWebOtaClient({ container: container as never, ...options });
  return { client, container, hear, registered };
};

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Advances no time but lets pending promises run.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

it.each([
  [undefined, '/sw.js'],
  ['production', '/sw.js'],
  ['early & late', '/sw.js?channel=early%20%26%20late'],
])('finds the script of the channel %s', (channel, script) => {
  expect(defaultScriptUrl(channel)).toBe(script);
});

it('hands a message to those who wait for it, then to those who hear all', () => {
  const { client, hear } = open({});
  const heard: string[] = [];
  client.on('*', (payload, { type }) => heard.push(`all ${type} ${payload}`));
  const stop = client.on('NEWS', (payload) => heard.push(`news ${payload}`));
  // Neither an object without a type nor a plain string may reach a handler, not even one for "*".
  hear({ payload: 'no type' });
  hear('stopped');
  hear({ type: 'NEWS', payload: 1 });
  // Removes just this handler: the second message still reaches the one for "*".
  stop();
  hear({ type: 'NEWS', payload: 2 });
  expect(heard).toEqual(['news 1', 'all NEWS 1', 'all NEWS 2']);
});

it('waits for the answer to its own question', async () => {
  const controller = makeWorker();
  const { client, hear } = open({ controller });
  const answer = client.checkNow();
  // The question is there without `settle`, because `checkNow` posts it before its first `await`.
  const [question] = controller.told;
  expect(question).toMatchObject({ type: 'CHECK_FOR_UPDATES', force: true });
  // Several tabs can ask at once. An answer with a foreign `requestId` must leave the question
  // open, or this tab would take `ok: false` for its own result.
  hear({ type: 'CHECK_COMPLETE', payload: { requestId: 'of another tab', ok: false } });
  const payload = { requestId: question?.requestId, ok: true, buildId: 'next' };
  hear({ type: 'CHECK_COMPLETE', payload });
  expect(await answer).toEqual(payload);
});

it.each([
  ['checkNow', 120_000],
  ['getVersionState', 5_000],
] as const)('%s gives up after %i ms', async (ask, patience) => {
  const { client } = open({ controller: makeWorker() });
  const end = vi.fn();
  void client[ask]().then(end);
  // Stops one millisecond before the limit, for example at 4,999 of 5,000, to pin the timeout
  // exactly.
  await vi.advanceTimersByTimeAsync(patience - 1);
  expect(end).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1);
  expect(end).toHaveBeenCalledWith(null);
  expect(vi.getTimerCount()).toBe(0);
});

// With no controller, messages go to the registration's active worker. `enable` tells the waiting
// worker too, as it would otherwise take over without knowing; `disable` and `appReady` reach just
// the active one. The empty build id is never sent, so one "APP_READY" is expected.
it('reaches a worker that is not in charge yet, also the one that takes over next', async () => {
  const [active, waiting] = [makeWorker(), makeWorker()];
  const { client } = open({ active, waiting });
  await client.enable();
  client.disable();
  client.appReady('');
  client.appReady('build');
  await settle();
  const types = ({ told }: Worker) => told.map(({ type }) => type);
  expect(types(active)).toEqual(['OFFLINE_MODE_ENABLED', 'OFFLINE_MODE_DISABLED', 'APP_READY']);
  expect(types(waiting)).toEqual(['OFFLINE_MODE_ENABLED']);
});

// A waiting worker is preferred to the controller and gets "SKIP_WAITING". An activation without a
// payload resolves to null inside the client and so counts as unconfirmed.
it.each([
  ['the waiting worker', { waiting: makeWorker(), controller: makeWorker() }, { buildId: 'next' }, true],
  ['the one in charge', { controller: makeWorker() }, { buildId: 'next' }, true],
  ['one that names no version', { controller: makeWorker() }, undefined, false],
  ['nobody', {}, { buildId: 'next' }, false],
] as const)('asks %s to activate the new version', async (_, workers: Workers, payload, isActive) => {
  const { client, hear } = open(workers);
  const answer = client.applyUpdate();
  // The request is posted after the registration is found, so the promises must run before `told`
  // is compared.
  await settle();
  const asked = workers.waiting ?? workers.controller;
  const type = workers.waiting ? 'SKIP_WAITING' : 'ACTIVATE_LATEST_VERSION';
  if (asked) expect(asked.told).toEqual([{ type }]);
  hear({ type: 'VERSION_ACTIVATED', payload });
  expect(await answer).toBe(isActive);
});

it('puts the worker of another channel in charge once it is installed', async () => {
  const next = makeWorker('/sw.js?channel=beta', 'installing');
  const { client, container, registered } = open({ active: makeWorker(), next });
  // "/sw.js" resolved against the active worker's URL gives that same URL, so nothing is
  // registered.
  expect(await client.switchChannel('production')).toBe('unchanged');
  expect(registered).toEqual([]);

  const result = client.switchChannel('beta');
  await settle();
  // While the worker is still installing, it must not be told to take over.
  expect([registered, next.told, client.switchingChannel]).toEqual([['/sw.js?channel=beta'], [], true]);
  next.become('installed');
  // Lets the client notice the installation and start listening for "controllerchange". Dispatched
  // earlier, the event would be missed and the switch would wait for its ten-second limit.
  await settle();
  expect(next.told).toEqual([{ type: 'SKIP_WAITING' }]);
  container.dispatchEvent(new Event('controllerchange'));
  expect(await result).toBe('switched');
  // Both the installation timer and the takeover timer must be cleared.
  expect([client.switchingChannel, vi.getTimerCount()]).toEqual([false, 0]);
});

// Either way the new worker never gets "SKIP_WAITING", so the old one stays in charge, and
// `switchingChannel` is reset for a later attempt.
it.each<[string, (next: Worker) => unknown]>([
  ['fails', (next) => next.become('redundant')],
  ['takes more than ten minutes', () => vi.advanceTimersByTimeAsync(600_000)],
])('stays with its channel when the new worker %s', async (_, happen) => {
  const next = makeWorker('/sw.js?channel=beta', 'installing');
  const { client } = open({ active: makeWorker(), next });
  const result = client.switchChannel('beta');
  await settle();
  await happen(next);
  expect([await result, client.switchingChannel, next.told]).toEqual(['failed', false, []]);
});

it('does nothing where there are no service workers', async () => {
  // An explicit undefined still triggers the parameter's default, so this relies on the test
  // environment's `navigator` having no `serviceWorker`.
  const client = createWebOtaClient({ container: undefined });
  expect([
    await client.register(),
    client.post({ type: 'NEWS' }),
    await client.checkNow(),
    await client.getVersionState(),
    await client.applyUpdate(),
    await client.switchChannel('beta'),
  ]).toEqual([null, false, null, null, false, 'no-service-worker']);
});
