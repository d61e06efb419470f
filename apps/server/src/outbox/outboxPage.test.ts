/*
 * Fills the outbox of a running test server directly, then reads the page over HTTP. One server
 * serves both tests and stops after them, so what the first one sends is still stored during the
 * second.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('shows the newest message first and nothing of it as markup', async () => {
  const { outbox } = server.services;
  outbox.send({ channel: 'sms', to: '963944123456', text: 'رمز الدخول 123456', code: '123456' });
  // The subject would run as a script, and the text would break out of an attribute, if either got
  // into the page unescaped.
  outbox.send({ channel: 'email', to: 'a@b.test', subject: '<script>alert(1)</script>', text: '"><img src=x>' });

  const page = await (await fetch(`${server.url}/outbox`)).text();
  expect(page.indexOf('a@b.test')).toBeLessThan(page.indexOf('963944123456'));
  expect(page).toContain('data-code="123456"');
  expect(page).not.toMatch(/<script>alert|<img/);
});

it('shows no code to pages of other sites', async () => {
  const response = await fetch(`${server.url}/outbox`, { headers: { origin: 'http://evil.example' } });
  expect([response.status, response.headers.has('access-control-allow-origin')]).toEqual([403, false]);
});
