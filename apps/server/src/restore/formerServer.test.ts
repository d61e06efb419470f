/*
 * Checks how a restored server learns how long the former one was there, from the syncedAt that
 * devices pass to findGap. The two questions must come in this order, since the second one changes
 * what the server keeps.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../test/startTestServer.ts';
import { COPIED_AT } from './copyServer.ts';
import { formerServerOf } from './formerServer.ts';
import { serverStarts } from './serverStarts.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('hears until when the former server was there, also from a device that lacks nothing, but from no newcomer', async () => {
  const rana = await server.makePerson();
  const { current } = serverStarts(server.services.store);
  server.services.store.replace(COPIED_AT, new Date().toISOString());
  await server.restart();

  const { store } = server.services;
  const hoursAgo = (hours: number) => Date.now() - hours * HOUR_MS;
  // Asked as of an hour ahead, when the ten minutes after heardAt are over.
  const mayHaveDone = () =>
    [3, 1].map((hours) => formerServerOf(store).mayHaveDone(hoursAgo(hours), new Date(hoursAgo(-1))));
  const ask = (start: string, hours: number) =>
    rana.api.sync.findGap.query({ starts: [start], lastOperation: 0, syncedAt: new Date(hoursAgo(hours)) });
  expect(await ask(serverStarts(store).current, 0.5)).toBeNull();
  expect(mayHaveDone()).toEqual([true, true]);
  // Now seenAt lies two hours back: what fell due 3 hours ago is before it, 1 hour ago after it.
  expect(await ask(current, 2)).toBeNull();
  expect(mayHaveDone()).toEqual([true, false]);
});
