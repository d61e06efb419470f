/*
 * Posts consent answers to a running test server over HTTP, then reads the stored record directly
 * from that server's store. All tests share one server.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { consentRecordsOf } from './consentRecords.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

const answer = async (changes: object) => {
  const body = {
    type: 'cookie_banner',
    subjectId: 'sub_2jv6z8n4q9',
    domain: 'localhost',
    preferences: { measurement: true },
    givenAt: 1000,
    ...changes,
  };
  const headers = { 'content-type': 'application/json' };
  const response = await fetch(`${server.url}/c15t/subjects`, { method: 'POST', headers, body: JSON.stringify(body) });
  return response.status;
};

it('keeps the last answer of a device, whichever arrives last', async () => {
  // The older answer below is accepted with 200 too, but its `measurement: true` must not replace
  // this one.
  expect(await answer({ givenAt: 3000, preferences: { measurement: false } })).toBe(200);
  expect(await answer({ givenAt: 2000 })).toBe(200);
  const find = () => consentRecordsOf(server.services.store).find('sub_2jv6z8n4q9');
  expect(find()?.preferences).toEqual({ measurement: false });

  // The clock of the device runs ahead, and is then put right.
  await answer({ givenAt: Date.now() + 1e12 });
  // The answer before this one is stamped 1e12 ms ahead, about 31 years. It must not outrank this
  // one, which really came later.
  await answer({ givenAt: Date.now(), preferences: { measurement: false } });
  expect(find()?.preferences).toEqual({ measurement: false });
});

// Each case replaces one field of a valid body, so only that field can cause the 400.
it.each([{ subjectId: 'rana@clinic.test' }, { preferences: { measurement: 'yes' } }, { givenAt: -1 }])(
  'refuses %o',
  async (changes) => expect(await answer(changes)).toBe(400),
);
