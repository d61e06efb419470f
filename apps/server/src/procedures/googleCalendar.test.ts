/*
 * Runs the linking of Google calendars against a started server, from the connect address through
 * the consent page to the stored rows. `link` asks for an address, answers its page with a subject
 * and then reads the status, while `countRows` and `calendarsOf` look past the API into the
 * server's tables. The tests share one server, so each makes its own people, whose rows are told
 * apart by user id.
 */
import { syncedTableNames } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeApiClient, startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const redirectUrl = 'http://localhost:8081/settings/calendars';

/** Chooses an account on the page that stands in for Google's; answers where that leads. */
const choose = async (address: string, subject: string) => {
  const page = await fetch(address);
  expect(await page.text()).toContain(`value="${subject}"`);
  const body = new URLSearchParams({ subject });
  // If fetch followed the redirect, the location header that the tests compare would be lost.
  return (await fetch(address, { method: 'POST', body, redirect: 'manual' })).headers.get('location');
};
const link = async ({ api }: TestPerson, subject: string) => {
  const { url } = await api.googleCalendar.getConnectUrl.query({ redirectUrl });
  expect(await choose(url, subject)).toBe(redirectUrl);
  return api.googleCalendar.status.query();
};

/**
 * Chosen by name, so another synced table with `external_calendar` in its name would lengthen the
 * lists of four zeros below.
 */
const calendarTables = syncedTableNames.filter((table) => table.includes('external_calendar'));
const countRows = ({ userId }: TestPerson) =>
  calendarTables.map((table) => server.services.rows.find(table, { user_id: userId } as never).length);
const calendarsOf = ({ userId }: TestPerson) =>
  server.services.rows.find('user_external_calendars', { user_id: userId });

it('links the calendars of the chosen account and keeps them until the link is ended', async () => {
  const rana = await server.makePerson();
  const { googleCalendar } = rana.api;
  expect(await googleCalendar.status.query()).toEqual({ connected: false });
  expect(await link(rana, '')).toEqual({ connected: false });

  const linked = { connected: true, needsReauth: false, googleAccountEmail: 'owner@demo.quorvelane.test' };
  expect(await link(rana, 'google-owner')).toEqual(linked);
  const counts = countRows(rana);
  expect(counts.every((count) => count > 0)).toBe(true);
  expect(await server.makePerson().then(countRows)).toEqual([0, 0, 0, 0]);

  // The link has to come back from storage, as nothing held in memory outlives the restart.
  await server.restart();
  expect(await googleCalendar.status.query()).toEqual(linked);

  // A second account takes the place of the first: its one calendar is all that is left.
  await link(rana, 'google-layla');
  expect(calendarsOf(rana)).toHaveLength(1);
  expect(await googleCalendar.disconnect.mutate()).toEqual({ success: true });
  expect(await googleCalendar.status.query()).toEqual({ connected: false });
  expect(countRows(rana)).toEqual([0, 0, 0, 0]);
});

it('asks for consent again where Google demands it, and keeps how the calendars are shared', async () => {
  const yousef = await server.makePerson();
  expect(await link(yousef, 'google-yousef')).toMatchObject({ connected: true, needsReauth: true });
  const [calendar] = calendarsOf(yousef);
  expect(calendar?.visibility).toBe('private');
  const { store, rows } = server.services;
  // The row is written whole, so the other columns are spread in and just the visibility differs.
  store.transaction(() =>
    rows.write('user_external_calendars', { ...calendar, id: calendar?.id ?? '', visibility: 'team' }),
  );
  const counts = countRows(yousef);
  expect(await link(yousef, 'google-yousef')).toMatchObject({ connected: true, needsReauth: false });
  // The same id shows that linking again updates the calendar's row. A row made anew would have
  // another id and lose the team's access.
  expect(calendarsOf(yousef)).toMatchObject([{ id: calendar?.id, visibility: 'team' }]);
  expect(countRows(yousef)).toEqual(counts);
});

it('shares new calendars as their owner has decided', async () => {
  const layla = await server.makePerson();
  const { store, rows } = server.services;
  const [preferences] = rows.find('user_preferences', { user_id: layla.userId });
  // The preference must be stored before linking, because it is applied to calendars when they are
  // new; the test above shows that linking again leaves their visibility alone.
  store.transaction(() =>
    rows.write('user_preferences', {
      ...preferences,
      id: preferences?.id ?? '',
      default_calendar_visibility: 'team',
    }),
  );
  await link(layla, 'google-layla');
  expect(calendarsOf(layla)).toMatchObject([{ visibility: 'team' }]);
});

it('opens the page at the host by which it was called', async () => {
  const { auth } = await server.makePerson();
  const called = server.url.replace('localhost', '127.0.0.1');
  const { url } = await makeApiClient(called, auth).googleCalendar.getConnectUrl.query({ redirectUrl });
  expect(new URL(url).origin).toBe(called);
});

it('returns only to pages of the application, and takes one answer to each request', async () => {
  const { api } = await server.makePerson();
  // The second address has the right path on a wrong host, so comparing paths would not be enough.
  for (const address of ['https://example.org/', 'http://example.org/settings/calendars', 'localhost', '']) {
    const answer = api.googleCalendar.getConnectUrl.query({ redirectUrl: address });
    await expect(answer).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
  }
  const { url } = await api.googleCalendar.getConnectUrl.query({ redirectUrl });
  // The address to return to travels inside the link. Changed there, it is not followed: the
  // answer leads to the server's own address.
  const elsewhere = url.replace(encodeURIComponent(redirectUrl), encodeURIComponent('https://example.org/'));
  expect(await choose(elsewhere, 'google-layla')).toBe(server.url);
  // Unlinked first, so that the last status can tell whether the second answer to the same request
  // linked anything.
  await api.googleCalendar.disconnect.mutate();

  expect(await (await fetch(url)).text()).toContain(`href="${redirectUrl}"`);
  await fetch(url, { method: 'POST', body: new URLSearchParams({ subject: 'google-layla' }) });
  expect(await api.googleCalendar.status.query()).toEqual({ connected: false });
});
