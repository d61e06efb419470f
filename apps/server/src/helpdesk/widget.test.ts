/*
 * Tests the support widget from outside, over HTTP and WebSocket, as a person's device would use
 * it. `openWidget` gets a support session for a person and returns helpers bound to its token;
 * answers and status changes are made directly in the server's store. The tests cover the wire
 * format, separation between users, limits, live frames, the end of tokens and the serving of
 * files. They share one server, so each makes its own people.
 */
import { once } from 'node:events';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { deleteAccount } from '../auth/deletion/deleteAccount.ts';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { conversationsOf } from './conversations.ts';
import { WIDGET_PATH } from './widgetRoutes.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * Plays the operator's part without going through the operator's page.
 */
const conversations = () => conversationsOf(server.services.store);

/** One device of a person, with a support session of its own. */
const openWidget = async (person: TestPerson) => {
  // Each call asks for a new session, so two widgets of one person stand for two devices.
  const { sessionToken, baseUrl } = await person.api.support.session.query();
  // The body is a ready string, not an object, so that a test can also send damaged JSON. Leaving
  // it out makes the request a GET.
  const request = (path: string, body?: string) =>
    fetch(`${baseUrl}${WIDGET_PATH}/conversations${path}`, {
      method: body === undefined ? 'GET' : 'POST',
      headers: { authorization: `Bearer ${sessionToken}`, 'content-type': 'application/json' },
      body,
    });
  const post = (path: string, body: object) => request(path, JSON.stringify(body));
  const list = async () => (await (await request('')).json()).data;
  const read = async (id: string) => (await (await request(`/${id}`)).json()).data.messages;
  // Starts a conversation with its first message and gives the new conversation's id.
  const begin = async (message: string): Promise<string> =>
    (await (await post('/init', { message })).json()).data.conversation.uuid;

  /** `next` gives the frames one after the other. */
  const join = async (token = sessionToken) => {
    // Replaces the first "http" alone, which also turns "https" into "wss".
    const socket = new WebSocket(`${baseUrl.replace('http', 'ws')}/widget/ws`);
    // Frames wait here until `next` takes them, so those that arrive early are not lost and their
    // order is kept.
    const frames: { type: string; data?: never }[] = [];
    socket.on('message', (data) => frames.push(JSON.parse(String(data))));
    // Listens from the start, because the server may close the socket before a test gets round to
    // waiting for it.
    const isClosed = once(socket, 'close');
    await once(socket, 'open');
    // An empty queue makes `expect.fail` throw, and `waitFor` tries again every 5 ms for up to
    // five seconds. `shift` removes the frame, so the following call gives the one after it.
    const next = () => vi.waitFor(() => frames.shift() ?? expect.fail('No frame came'), { timeout: 5000, interval: 5 });
    socket.send(JSON.stringify({ type: 'join', token, data: { inbox_id: 'quorvelane' } }));
    // Waits for the server's reply to the join, so a caller knows whether the token was accepted.
    return { socket, next, isClosed, first: await next() };
  };
  return { request, post, list, read, begin, join, sessionToken };
};

const RANA = { author: 'agent', author_name: 'رنا' } as const;

// The question's outer spaces are trimmed. In the answer, typed tags come out escaped, the lines
// with dashes become a list, and the full stop after the address stays outside the link.
it('takes a question, and gives the answer as helpdesks write it', async () => {
  const widget = await openWidget(await server.makePerson());
  const id = await widget.begin('  الطابعة لا تعمل  ');
  conversations().answer(id, {
    ...RANA,
    text: 'جرّبوا:\n- <b>إعادة التشغيل</b>\n- الصفحة https://help.example/a?b=1&c=2.\n\nوأخبرونا.',
  });

  expect(await widget.read(id)).toMatchObject([
    { conversation_uuid: id, content: 'الطابعة لا تعمل', content_type: 'text', author: { type: 'contact' } },
    {
      content:
        '<p>جرّبوا:</p><ul><li>&lt;b&gt;إعادة التشغيل&lt;/b&gt;</li><li>الصفحة <a href="https://help.example/a?b=1&amp;c=2">https://help.example/a?b=1&amp;c=2</a>.</li></ul><p>وأخبرونا.</p>',
      content_type: 'html',
      author: { type: 'agent', first_name: 'رنا' },
    },
  ]);
  // The answer counts as unread until the widget reports it as seen.
  expect(await widget.list()).toMatchObject([{ uuid: id, status: 'open', unread_message_count: 1 }]);
  await widget.post(`/${id}/update-last-seen`, {});
  expect(await widget.list()).toMatchObject([{ unread_message_count: 0 }]);

  // A new message from the user opens a closed conversation again.
  conversations().setStatus(id, 'resolved');
  await widget.post(`/${id}/message`, { message: 'ما زالت كما هي' });
  expect(await widget.list()).toMatchObject([{ status: 'open', last_message: { content: 'ما زالت كما هي' } }]);
});

it("hides other people's conversations", async () => {
  const id = await (await openWidget(await server.makePerson())).begin('سؤال');
  const other = await openWidget(await server.makePerson());
  expect(await other.list()).toEqual([]);
  // Another person's conversation gives the same 404 as one that does not exist, so its existence
  // is not revealed. The last path is broken percent-encoding, which has to end in 404 as well and
  // not in a server error.
  const answers = await Promise.all([
    other.request(`/${id}`),
    other.post(`/${id}/message`, { message: 'أنا' }),
    other.post(`/${id}/update-last-seen`, {}),
    other.request('/%E0%A4%A'),
  ]);
  expect(answers.map(({ status }) => status)).toEqual([404, 404, 404, 404]);
});

// A message that is a string but empty or too long gives 422; a body of the wrong shape, or one
// that is no JSON, gives 400. The empty list afterwards shows that a refused question leaves no
// conversation behind.
it.each([
  ['nothing', JSON.stringify({ message: ' \n ' }), 422],
  ['too much', JSON.stringify({ message: 'س'.repeat(10_001) }), 422],
  ['no text', JSON.stringify({ message: { text: 'a' } }), 400],
  ['damaged JSON', '{"message": "a', 400],
  ['null', 'null', 400],
])('refuses %s', async (_, body, status) => {
  const widget = await openWidget(await server.makePerson());
  expect((await widget.request('/init', body)).status).toBe(status);
  expect(await widget.list()).toEqual([]);
});

// `begin` sends the first message and the loop 29 more, which makes thirty. The next is refused
// and not stored, while another user can still write.
it('takes thirty messages a minute from each user', async () => {
  const widget = await openWidget(await server.makePerson());
  const id = await widget.begin('1');
  for (let count = 2; count <= 30; count++) await widget.post(`/${id}/message`, { message: String(count) });
  const refused = await widget.post(`/${id}/message`, { message: '31' });
  expect(refused.status).toBe(429);
  expect(Number(refused.headers.get('retry-after'))).toBeGreaterThan(0);
  expect(await widget.read(id)).toHaveLength(30);
  expect(await (await openWidget(await server.makePerson())).begin('1')).toBeTruthy();
});

// The phone acts over HTTP and the computer listens on its socket, so each frame shows that news
// reaches the person's other device.
it("tells all of a user's devices of messages, of what was read, and of changes", async () => {
  const person = await server.makePerson();
  const [phone, computer] = [await openWidget(person), await openWidget(person)];
  // Joined before anything happens, so that a frame sent to the wrong user would be waiting in its
  // queue.
  const stranger = await (await openWidget(await server.makePerson())).join();
  const socket = await computer.join();
  expect(socket.first).toEqual({ type: 'joined' });

  const id = await phone.begin('سؤال');
  expect(await socket.next()).toMatchObject({ type: 'new_message', data: { conversation_uuid: id, content: 'سؤال' } });
  conversations().answer(id, { ...RANA, text: 'جواب' });
  expect(await socket.next()).toMatchObject({ type: 'new_message', data: { text_content: 'جواب' } });
  await phone.post(`/${id}/update-last-seen`, {});
  expect(await socket.next()).toMatchObject({
    type: 'conversation_update',
    data: { uuid: id, unread_message_count: 0 },
  });
  // Closing by the operator reaches the device too, not only what the user does.
  conversations().setStatus(id, 'resolved');
  expect(await socket.next()).toMatchObject({ type: 'conversation_update', data: { uuid: id, status: 'resolved' } });

  // Text that is no JSON must neither close the socket nor bring a reply. As frames keep their
  // order, `pong` coming next also proves that nothing of the other person's conversation was sent
  // here.
  stranger.socket.send('no JSON');
  stranger.socket.send('{"type":"ping"}');
  expect(await stranger.next()).toEqual({ type: 'pong' });
});

// Twenty sockets of one user may be open together; the next one is closed without a reply.
it('holds only so many sockets open for one user', async () => {
  const widget = await openWidget(await server.makePerson());
  const [first] = await Promise.all(Array.from({ length: 20 }, () => widget.join()));
  // Gives the first frame as text, or an empty string if the socket is closed before one comes.
  // Unlike `join`, it does not fail when no frame arrives.
  const oneMore = () => {
    const socket = new WebSocket(`${server.url.replace('http', 'ws')}/widget/ws`);
    socket.on('open', () => socket.send(JSON.stringify({ type: 'join', token: widget.sessionToken })));
    return Promise.race([once(socket, 'message').then(([data]) => String(data)), once(socket, 'close').then(() => '')]);
  };
  expect(await oneMore()).toBe('');
  first?.socket.close();
  await first?.isClosed;
  // The server may notice the closing a little later than the client, so the attempt is repeated
  // until a place is free.
  await vi.waitFor(async () => expect(await oneMore()).toBe('{"type":"joined"}'));
});

// Signing out and being banned must each cut off both ways in: sockets already open are closed,
// and HTTP requests with the old token get 401. A join with such a token is answered with an error
// frame before the socket closes.
it('refuses the tokens of an ended sign-in or a banned user, and closes their sockets', async () => {
  const person = await server.makePerson();
  const widget = await openWidget(person);
  const { isClosed } = await widget.join();
  await person.auth.signOut();
  await isClosed;
  expect((await widget.request('')).status).toBe(401);
  const refused = await widget.join();
  expect(refused.first).toEqual({ type: 'error' });
  await refused.isClosed;

  const banned = await server.makePerson();
  const other = await openWidget(banned);
  const open = await other.join();
  const { rows, store } = server.services;
  // Writes the ban straight into the rows, so the socket has to close because of the data alone,
  // without a call to the support code.
  store.transaction(() => rows.write('user_bans', { id: banned.userId, user_id: banned.userId }));
  await open.isClosed;
  expect((await other.request('')).status).toBe(401);
});

// With the first and the last widget, 27 tokens are issued in one sign-in. The newest twenty
// remain, so the first token is refused and the last still works.
it('keeps a few tokens of each sign-in, and none of an ended one', async () => {
  const person = await server.makePerson();
  const first = await openWidget(person);
  for (let count = 0; count < 25; count++) await person.api.support.session.query();
  const last = await openWidget(person);
  expect([(await first.request('')).status, (await last.request('')).status]).toEqual([401, 200]);

  // `pluck` makes `get` return the bare count instead of a row object.
  const kept = () =>
    server.services.store.sqlite
      .prepare<[string], number>('select count(*) from helpdesk_tokens where user_id = ?')
      .pluck()
      .get(person.userId);
  expect(kept()).toBe(20);
  const { accounts } = server.services;
  // The old sign-in ends and a new one begins for the same account. One token remains after the
  // next query, so the twenty of the ended sign-in are gone.
  accounts.endSessions(person.userId);
  await person.auth.setSession(await accounts.startSession(accounts.requireAccount(person.userId), 'password'));
  await person.api.support.session.query();
  expect(kept()).toBe(1);
});

// The three files have the same content and differ in their declared type alone, so the type
// decides how each is served. The PNG may be shown in place, while HTML and SVG, which can carry
// scripts, are sent as downloads.
it('opens a file by its address alone, and runs nothing of it', async () => {
  const person = await server.makePerson();
  const widget = await openWidget(person);
  const id = await widget.begin('سؤال');
  const files = ['image/png', 'text/html', 'image/svg+xml'].map((contentType) => ({
    name: 'ملف',
    contentType,
    content: Buffer.from('<script>alert(1)</script>'),
  }));
  conversations().answer(id, { ...RANA, text: '', files });

  // Skips the question and takes the files of the answer.
  const [, { attachments }] = await widget.read(id);
  // Sends no authorization header: the address is all that is needed.
  const open = (url: string) => fetch(new URL(url, server.url));
  const headers = await Promise.all(
    attachments.map(async ({ url }: { url: string }) => {
      const response = await open(url);
      // Cuts the file name off the disposition. A missing header becomes undefined, as expected
      // for the PNG.
      return ['content-disposition', 'content-security-policy', 'x-content-type-options'].map((name) =>
        response.headers.get(name)?.replace(/;.*filename.*/, ''),
      );
    }),
  );
  const rest = ["default-src 'none'; sandbox", 'nosniff'];
  expect(headers).toEqual([
    [undefined, ...rest],
    ['attachment', ...rest],
    ['attachment', ...rest],
  ]);
  const { url } = attachments[0];
  // Changing the last character of the address is enough to get 404.
  expect((await open(`${url.slice(0, -1)}!`)).status).toBe(404);

  // Deleting the account also removes the conversation, and the file's address stops working.
  await deleteAccount(server.services, person.userId, new AbortController().signal);
  expect((await open(url)).status).toBe(404);
  expect(conversations().find(id)).toBeUndefined();
});

// Somebody who does not belong to the clinic cannot open a support session in its name.
it("gives no session for another's clinic", async () => {
  const { organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { api } = await server.makePerson();
  await expect(api.support.session.query({ organizationId })).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
});
