/*
 * Checks through a running test server that a well-formed question for a timetable gets NOT_FOUND,
 * and one that its input schema refuses gets BAD_REQUEST.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

// 'Syria' is no country code and -1 is negative, so neither reaches the query.
it.each([
  [{ country: 'SY', cityIndex: 0 }, 'NOT_FOUND'],
  [{ country: 'Syria', cityIndex: 0 }, 'BAD_REQUEST'],
  [{ country: 'SY', cityIndex: -1 }, 'BAD_REQUEST'],
])('answers %o with %s, so that no device asks again', async (asked, code) => {
  const { api } = await server.makePerson();
  await expect(api.prayerTimes.timetable.query(asked)).rejects.toMatchObject({ data: { code } });
});
