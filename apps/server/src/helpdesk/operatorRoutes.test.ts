/*
 * Tests the operator's pages over HTTP against a real test server, while questions are put
 * straight into that server's store. `ask` creates a new person with one question, `send` posts a
 * form as the page would, and `open` reads a page as text. The server is shared by the tests, so
 * conversations pile up and each test looks for its own ids.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { conversationsOf } from './conversations.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * The same store that the server uses, so what is written here shows up in its pages at once.
 */
const conversations = () => conversationsOf(server.services.store);
const open = async (path = '') => (await fetch(`${server.url}/helpdesk${path}`)).text();

/**
 * No content type is set, since `fetch` has to write the multipart boundary into it. Redirects are
 * followed, so an accepted form ends with the status of the page it leads to.
 */
const send = (path: string, fields: Record<string, string | File>, headers: Record<string, string> = {}) => {
  const body = new FormData();
  for (const [name, value] of Object.entries(fields)) body.append(name, value);
  return fetch(`${server.url}/helpdesk/${path}`, { method: 'POST', body, headers });
};

/** Somebody new with a question. */
const ask = async (text: string, minutesAgo = 0) => {
  const { userId } = await server.makePerson();
  const user = { userId, organizationId: null, client: { version: '1.2.3' } };
  return conversations().ask(user, text, { at: new Date(Date.now() - minutesAgo * MINUTE_MS) }).conversation_id;
};

// The questions are asked in an order unlike the expected one, so the order of creation cannot
// pass by chance. Of the two waiting, the one from nine minutes ago has to precede that from five
// minutes ago.
it('lists the longest waiting first, then what is answered, put off and closed', async () => {
  const [closed, answered, late, early, putOff] = [
    await ask('أُغلقت', 50),
    await ask('أُجيبت', 40),
    await ask('بعد ذلك', 5),
    await ask('قبل ذلك', 9),
    await ask('أُجّلت', 60),
  ];
  await send(`${closed}/status`, { status: 'resolved' });
  await send(`${putOff}/status`, { status: 'snoozed' });
  await send(answered, { text: 'نعم', author: 'ai_assistant', name: '' });

  const page = await open();
  // `indexOf` gives -1 for a missing conversation. The first place has to be above zero and the
  // rest must ascend from it, so a missing one fails the test wherever it stands.
  const places = [early, late, answered, putOff, closed].map((id) => page.indexOf(`talk-${id}`));
  expect(places[0]).toBeGreaterThan(0);
  expect(places).toEqual(places.toSorted((one, other) => one - other));
  expect(page).toContain('1.2.3');
});

// The nameless empty file is what a browser sends for an untouched file field, and it must not
// become an attachment. The name sent along with the assistant's answer has to be dropped.
it('answers as a person or as the assistant, with files', async () => {
  const id = await ask('سؤال');
  const file = new File(['a,b'], 'جدول.csv', { type: 'text/csv' });
  await send(id, { text: ' جواب ', author: 'agent', name: 'رنا', file });
  await send(id, { text: 'آخر', author: 'ai_assistant', name: 'رنا', file: new File([], '') });
  expect(conversations().messagesOf(id)).toMatchObject([
    { author: 'contact' },
    { author: 'agent', author_name: 'رنا', text: 'جواب', files: [{ name: 'جدول.csv', size: 3 }] },
    { author: 'ai_assistant', author_name: null, text: 'آخر', files: [] },
  ]);
});

// A single space counts as empty, because the fields are trimmed before they are checked. One
// message left means that only the question itself was stored.
it.each([
  ['nothing', { text: ' ', author: 'agent', name: 'رنا' }, {}, 422],
  ['no name', { text: 'جواب', author: 'agent', name: ' ' }, {}, 422],
  ['too much', { text: 'س'.repeat(10_001), author: 'ai_assistant', name: '' }, {}, 422],
  ['a customer', { text: 'جواب', author: 'contact', name: 'رنا' }, {}, 422],
  ['another site', { text: 'جواب', author: 'agent', name: 'رنا' }, { origin: 'https://evil.test' }, 403],
  ['a sandboxed page', { text: 'جواب', author: 'agent', name: 'رنا' }, { origin: 'null' }, 403],
])('takes no answer from or with %s', async (_, fields, headers, status) => {
  const id = await ask('سؤال');
  expect((await send(id, fields, headers)).status).toBe(status);
  expect(conversations().messagesOf(id)).toHaveLength(1);
});

// These conversations have no files, so any `<img` in the page could only come from the question's
// text. The last check shows that `connect-src` belongs to this page and is not given to the
// outbox as well.
it('runs nothing that strangers wrote, and asks only its own server', async () => {
  const id = await ask('<img src=x onerror=alert(1)>');
  for (const path of ['', `/${id}`]) expect(await open(path)).not.toContain('<img');
  const policy = (await fetch(`${server.url}/helpdesk`)).headers.get('content-security-policy');
  expect(policy).toMatch(/default-src 'none'; script-src 'nonce-[^']+'; .*connect-src 'self'/);
  expect((await fetch(`${server.url}/outbox`)).headers.get('content-security-policy')).not.toContain('connect-src');
});

// Reading the version must not change it, or open pages would reload without end.
it('says when there is something new', async () => {
  const before = await open('/version');
  expect(await open('/version')).toBe(before);
  await ask('سؤال');
  expect(await open('/version')).not.toBe(before);
});
