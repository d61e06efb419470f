/*
 * Writes four alerts straight into the store and asks for the list with a client that has no
 * session. The expected answer covers audience, expiry, order and the choice of language at once.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeApiClient, startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('shows people without a session what is meant for them and still holds', async () => {
  const { rows, store } = server.services;
  // Writes one alert and a translation for each entry of `texts`.
  const publish = (
    alert: { audience: string; expires_at?: string; created_at: string },
    texts: Record<string, string>,
  ) => {
    const id = randomUUID();
    rows.write('system_alerts', { id, level: 'warn', dismissibility: 'persistent', ...alert });
    for (const [locale, message] of Object.entries(texts)) {
      // The cast only satisfies the column's type: 'en_US' passes through here as well.
      rows.write('alert_translations', { id: randomUUID(), alert_id: id, locale: locale as 'ar_SY', message });
    }
  };
  store.transaction(() => {
    publish({ audience: 'all', created_at: '2026-01-01' }, { en_US: 'Repairs', ar_SY: 'صيانة' });
    publish({ audience: 'unauthenticated', created_at: '2026-01-02' }, { en_US: 'English only' });
    publish({ audience: 'authenticated', created_at: '2026-01-03' }, { ar_SY: 'للمسجلين' });
    publish({ audience: 'all', created_at: '2026-01-04', expires_at: '2026-01-05T00:00:00Z' }, { ar_SY: 'انتهى' });
  });
  // Newest first, so January 2 stands before January 1. 'English only' has no Arabic text and
  // falls back to the one it has; the third alert is for signed-in people, and the fourth has
  // expired.
  expect(await makeApiClient(server.url).publicAlerts.list.query({ locale: 'ar_SY' })).toEqual([
    { id: expect.any(String), level: 'warn', message: 'English only', dismissibility: 'persistent' },
    { id: expect.any(String), level: 'warn', message: 'صيانة', dismissibility: 'persistent' },
  ]);
});
