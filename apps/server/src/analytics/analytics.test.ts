/*
 * Runs against one real server for the whole file: requests go over HTTP, while what was kept is
 * read straight from the server's own store. Events and switches stay from one test to the next,
 * so the tests look for their own uuid, compare lengths before and after, or add enough to push
 * all others out.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { usageEventsOf } from './usageEvents.ts';

/**
 * Fits the form that the routes ask for: "phc_" and 43 letters or digits.
 */
const KEY = `phc_${'k'.repeat(43)}`;

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * A text is sent as it stands, which lets a test send a body that isn't JSON.
 */
const post = (path: string, body: unknown) =>
  fetch(`${server.url}${path}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });

const makeEvent = (changes = {}) => ({
  uuid: randomUUID(),
  event: 'app:opened',
  distinct_id: 'device',
  timestamp: '2026-03-01T10:00:00.000Z',
  properties: { locale: 'ar-SY' },
  ...changes,
});

it('keeps an event once, also when it is sent again', async () => {
  const event = makeEvent();
  // The repetition is answered with 200 as well, so a sender that missed the first answer can stop
  // trying.
  for (const _ of [1, 2]) expect((await post('/batch/', { api_key: KEY, batch: [event] })).status).toBe(200);
  const stored = usageEventsOf(server.services.store).last();
  expect(stored.filter(({ uuid }) => uuid === event.uuid)).toEqual([event]);
});

// Each body breaks one rule. The huge event has 20,000 characters of text, where its properties
// may take 16,384 as JSON.
it.each([
  ['no project', { batch: [makeEvent()] }],
  ['an event without a time', { api_key: KEY, batch: [makeEvent({ timestamp: 'yesterday' })] }],
  ['a huge event', { api_key: KEY, batch: [makeEvent({ properties: { text: 'x'.repeat(20_000) } })] }],
  ['no JSON', '{'],
])('refuses %s', async (_, body) => {
  const before = usageEventsOf(server.services.store).last().length;
  expect((await post('/batch/', body)).status).toBe(400);
  expect(usageEventsOf(server.services.store).last()).toHaveLength(before);
});

it('forgets the oldest events before they fill the disk', () => {
  const events = usageEventsOf(server.services.store);
  // Added directly, since the route takes at most 100 events at a time. Of 5100, numbers 0 to 99
  // go and the 5000 from 100 to 5099 stay.
  events.add(Array.from({ length: 5100 }, (_, index) => makeEvent({ event: `test:${index}` })));
  const kept = events.last();
  expect([kept.length, kept[0]?.event, kept.at(-1)?.event]).toEqual([5000, 'test:100', 'test:5099']);
});

it('switches features by the form on its page, and heeds no page of another site', async () => {
  const readFlags = async () => {
    const { flags } = await (await post('/flags/', { token: KEY, distinct_id: 'device' })).json();
    return (key: string) => flags[key].enabled;
  };
  // Redirects aren't followed, or the 303 of a successful save would be hidden behind the page it
  // leads to.
  const keepOn = (key: string, origin: string) =>
    fetch(`${server.url}/analytics`, {
      method: 'POST',
      headers: { origin },
      body: new URLSearchParams({ on: key }),
      redirect: 'manual',
    });

  const atFirst = await readFlags();
  expect([
    atFirst('enable_custom_wallets'),
    atFirst('use_legacy_appointment_filters'),
    atFirst('enable_ai_chat'),
  ]).toEqual([true, true, false]);

  expect((await keepOn('enable_prayer_times', 'http://evil.example')).status).toBe(403);
  expect((await keepOn('unknown', server.url)).status).toBe(400);
  // Neither refused form has changed a switch: saving just "enable_prayer_times" would have turned
  // this one off.
  expect((await readFlags())('enable_custom_wallets')).toBe(true);

  // A save states the whole set, so the one key that is sent goes on and the wallets, which were
  // on, go off.
  expect((await keepOn('enable_prayer_times', server.url)).status).toBe(303);
  const after = await readFlags();
  expect([after('enable_custom_wallets'), after('enable_prayer_times')]).toEqual([false, true]);
});
