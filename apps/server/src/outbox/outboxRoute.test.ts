/*
 * Checks the served outbox page over HTTP, with messages put straight into the outbox of one test
 * server. The tests share that server, so messages of earlier tests are still there in later ones.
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
  outbox.send({ channel: 'email', to: 'a@b.test', subject: '<script>alert(1)</script>', text: '"><img src=x>' });

  const page = await (await fetch(`${server.url}/outbox`)).text();
  expect(page.indexOf('a@b.test')).toBeLessThan(page.indexOf('963944123456'));
  expect(page).toContain('data-code="123456"');
  expect(page).not.toMatch(/<script>alert|<img/);
});

it('keeps codes in sight when hundreds of patients are told of their appointments', async () => {
  const { outbox } = server.services;
  outbox.send({ channel: 'sms', to: '963944123456', text: 'رمز الدخول 654321', code: '654321' });
  const reminder = {
    channel: 'whatsapp',
    to: '+963944120365',
    subject: 'تذكير بموعدك',
    footer: 'عيادة الأمل',
  } as const;
  // One more than the 200 messages to patients that are kept: sending number 201 deletes number 1,
  // while the code, counted apart, stays.
  for (let count = 1; count <= 201; count++)
    outbox.send({ ...reminder, text: `موعد رقم ${count}.`, isForPatient: true });

  const page = await (await fetch(`${server.url}/outbox`)).text();
  // The full stop ends each number, so that "1." isn't found in "10." or "201.".
  const places = ['654321', 'id="patients"', 'موعد رقم 201.', 'موعد رقم 2.'].map((text) => page.indexOf(text));
  expect(places).toEqual(places.toSorted((a, b) => a - b));
  // A text that is missing has the place -1. If the first place is above 0 and the order is right,
  // none of the others is missing either.
  expect(places[0]).toBeGreaterThan(0);
  expect(page).not.toContain('موعد رقم 1.');
});

it('shows no code to pages of other sites', async () => {
  const response = await fetch(`${server.url}/outbox`, { headers: { origin: 'http://evil.example' } });
  expect([response.status, response.headers.has('access-control-allow-origin')]).toEqual([403, false]);
});
