/*
 * Runs consent, the event queue and the analytics client together, with only the device's modules
 * and `fetch` replaced. Each `start` loads the modules afresh while the stored values stay, which
 * is how the tests restart the application. Time is faked, so events leave only when a test moves
 * the clock. The tests then judge by the requests that were recorded.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';

type Listener = (state: { isReachable: boolean }) => void;
const device = vi.hoisted(() => ({
  timeZone: 'Asia/Baghdad',
  stored: new Map<string, string>(),
  networkListeners: [] as Listener[],
}));
vi.mock('#/device/calendar', () => ({ readCalendar: () => ({ timeZone: device.timeZone }) }));
vi.mock('#/device/runtime', () => ({ sdkVersion: '1.0.0' }));
vi.mock('#/device/network', () => ({
  network: { subscribe: (listener: Listener) => void device.networkListeners.push(listener) },
}));
// Both kinds of store share one map, which outlives a restart within a test.
vi.mock('#/device/keyValue', () => {
  const openStore = () => ({
    getString: (key: string) => device.stored.get(key),
    set: (key: string, value: string) => void device.stored.set(key, value),
    remove: (key: string) => void device.stored.delete(key),
    onOtherTabsChange: () => {},
  });
  return { openKeyValueStore: openStore, openTabStore: openStore };
});

/** What the services were sent, and what they answer. */
let requests: { path: string; body: Record<string, unknown> }[] = [];
/**
 * Read at the time of the request, so a test must set it before `start`.
 */
let policy = 'opt-in';
let isOnline = true;

const answerOf = (path: string) => {
  if (path === '/c15t/init') return { policy: { model: policy }, policyDecision: {} };
  return path.startsWith('/flags/') ? { flags: { enable_ai_chat: { enabled: true } } } : {};
};

beforeEach(() => {
  vi.useFakeTimers();
  requests = [];
  policy = 'opt-in';
  isOnline = true;
  device.timeZone = 'Asia/Baghdad';
  device.stored.clear();
  vi.stubGlobal('fetch', async (url: string, init?: { body?: string }) => {
    // Thrown before the request is recorded: `requests` holds only what got through.
    if (!isOnline) throw new TypeError('Failed to fetch');
    // Drops scheme and host, so that paths are compared whichever service is called.
    const path = url.replace(/^https:\/\/[^/]+/, '');
    requests.push({ path, body: JSON.parse(init?.body ?? '{}') });
    return { ok: true, json: async () => answerOf(path) };
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** The application as it starts on this device. */
const start = async () => {
  // Listeners of the former run must not hear of the network any more.
  device.networkListeners = [];
  // Without this, the imports below would return the former run's modules with their state in
  // memory.
  vi.resetModules();
  const consent = await import('./consent');
  const choice = await import('./analyticsChoice');
  const { queueEvent } = await import('../tracking/eventQueue');
  const { getAnalyticsClient } = await import('./getAnalyticsClient');
  consent.startConsent();
  // Moves no time, but lets the pending promises settle, such as the answer on the consent policy.
  await vi.advanceTimersByTimeAsync(0);
  const loadClient = async () => {
    const client = getAnalyticsClient();
    // A second call must give the same client, not another one.
    expect(getAnalyticsClient()).toBe(client);
    await vi.advanceTimersByTimeAsync(MINUTE_MS);
    return client;
  };
  return { ...consent, ...choice, queueEvent, loadClient };
};

const sentEvents = () =>
  requests
    .filter(({ path }) => path === '/batch/')
    .flatMap(({ body }) => (body.batch as { event: string }[]).map(({ event }) => event));
const sentConsents = () => requests.filter(({ path }) => path === '/c15t/subjects').map(({ body }) => body);

it('sends no events until the user consents, and none from before that', async () => {
  const app = await start();
  expect([app.consentGate$.peek(), app.consentPromptOwed$.peek()]).toEqual(['blocked', true]);

  const client = await app.loadClient();
  client.identify('0c0ffee0-0000-4000-8000-000000000000', { email: 'rana@clinic.test' });
  client.captureException(new Error('no rows'), { scope: 'test', message: 'Failed' });
  app.queueEvent('patient:created', {});
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS);
  expect(sentEvents()).toEqual([]);
  // Searches all requests, not only the batches, for the user's id and address.
  expect(JSON.stringify(requests)).not.toMatch(/0c0ffee0|rana/);

  app.setAnalyticsOptOut(false);
  expect([app.isAnalyticsOptedOut(), app.consentPromptOwed$.peek()]).toEqual([false, false]);
  app.queueEvent('patient:updated', {});
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS);
  // The event from before the consent is dropped, not merely held back.
  expect(sentEvents()).toEqual(['patient:updated']);

  app.queueEvent('patient:archived', {});
  app.setAnalyticsOptOut(true);
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS);
  // The archived event was still queued when the consent was withdrawn, so it never leaves.
  expect(sentEvents()).toEqual(['patient:updated']);
  // Here the refusal closes the consent gate and leaves the separate opt-out untouched.
  expect([app.consentGate$.peek(), app.analyticsOptOut$.peek()]).toEqual(['blocked', false]);
});

it('asks for no consent in Syria, where the opt-out alone decides', async () => {
  device.timeZone = 'Asia/Damascus';
  const app = await start();
  // The empty list shows that not even the consent policy was asked for.
  expect([app.isAnalyticsOptedOut(), app.consentPromptOwed$.peek(), requests]).toEqual([false, false, []]);
  app.setAnalyticsOptOut(true);
  expect(app.isAnalyticsOptedOut()).toBe(true);
});

it('sends nothing until the network allows to learn the country’s consent rule', async () => {
  policy = 'opt-out';
  isOnline = false;
  const app = await start();
  const resolved = app.whenConsentResolved(MINUTE_MS);
  // While the rule is unknown, the user counts as opted out.
  expect([app.consentGate$.peek(), app.isAnalyticsOptedOut()]).toEqual(['pending', true]);
  isOnline = true;
  for (const tell of device.networkListeners) tell({ isReachable: true });
  // Nothing moves the fake clock here, so no timeout can settle this: the answer comes from the
  // listeners told above.
  expect(await resolved).toBe('allowed');
});

it('reports the last choice that was made without a network at the next start', async () => {
  const app = await start();
  isOnline = false;
  app.setAnalyticsOptOut(false);
  app.setAnalyticsOptOut(true);
  // Lets the attempts without a network fail before it returns.
  await vi.advanceTimersByTimeAsync(0);
  isOnline = true;
  await start();
  // The second restart shows that a choice once reported isn't sent again.
  await start();
  // Two choices were made, but only the last is sent, under the subject that the device has
  // stored.
  expect(sentConsents()).toEqual([
    expect.objectContaining({
      preferences: { measurement: false },
      subjectId: JSON.parse(device.stored.get('analyticsConsentRecord') ?? '').subjectId,
    }),
  ]);
});

it('keeps events until there is a network, also over a restart', async () => {
  device.timeZone = 'Asia/Damascus';
  const offline = await start();
  isOnline = false;
  offline.queueEvent('app:opened', {});
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS);

  // Timers of the former run would otherwise go on and could send the event themselves, which
  // would prove nothing about the restart.
  vi.clearAllTimers();
  isOnline = true;
  const online = await start();
  await online.loadClient();
  await vi.advanceTimersByTimeAsync(5 * MINUTE_MS);
  expect(sentEvents()).toEqual(['app:opened']);
});

it('keeps the last known feature flags without a network', async () => {
  const first = await (await start()).loadClient();
  await first.reloadFeatureFlagsAsync();
  isOnline = false;
  const client = await (await start()).loadClient();
  // The reload fails, so the value below can only come from what the first run stored.
  await expect(client.reloadFeatureFlagsAsync()).rejects.toThrow();
  expect(client.getFeatureFlag('enable_ai_chat')).toBe(true);
});
