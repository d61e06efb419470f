/*
 * Sends real HTTP requests from the tRPC client to a small local server, which records each one in
 * `seen` and answers with null or with the current `refusal`. Only the session lookup is mocked.
 * The tests set `auth.session`, `refusal` or the API address first, then check what arrived or how
 * the call failed. That state is shared, so it is reset before each test.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getUntypedClient } from '@trpc/client';
import { afterAll, beforeAll, beforeEach, expect, it, vi } from 'vitest';
import { env$ } from '../environment/environment';
import { explainFailure } from '../explainFailure';
import { authFailureSignal$ } from '../session/state';
import { makeSession } from '../session/testSession';
import { isUnanswered, NO_ANSWER } from './isUnanswered';
import { fetchWithSupabaseToken, trpc } from './trpc';

/**
 * Hoisted because the mock's factory runs before the module's other statements. The same object is
 * handed out at each lookup, so a test signs in by setting `session`.
 */
const auth = vi.hoisted(() => ({ session: null as { access_token: string } | null }));
vi.mock('../session/supabase', () => ({
  supabase$: { peek: () => ({ auth: { getSession: async () => ({ data: auth, error: null }) } }) },
}));

type Seen = { method?: string; paths: string[]; headers: IncomingMessage['headers'] };
const seen: Seen[] = [];
let refusal: { status: number; code: string } | undefined;

/** Answers every call with null, or refuses them all. */
const server = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url ?? '', 'http://x');
  // A batch names its calls in one path, separated by commas.
  const paths = pathname.replace('/trpc/', '').split(',');
  seen.push({ method: request.method, paths, headers: request.headers });
  const answer = refusal
    ? { error: { json: { message: 'no', code: -32001, data: { code: refusal.code, httpStatus: refusal.status } } } }
    : { result: { data: { json: null } } };
  response.writeHead(refusal?.status ?? 200, { 'content-type': 'application/json' });
  // A batch must be answered by an array with one entry per call, in the same order.
  response.end(JSON.stringify(searchParams.has('batch') ? paths.map(() => answer) : answer));
});

const client = getUntypedClient(trpc);
const query = (path: string) => client.query(path, { at: new Date() });
/**
 * Eleven is one more than a batch may hold, which gives requests of 10 and 1.
 */
const many = (path: string) => Promise.all(Array.from({ length: 11 }, () => query(path)));

beforeAll(async () => {
  // Port 0 lets the system pick a free port, which `beforeEach` then reads.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
});
afterAll(() => server.close());
beforeEach(() => {
  seen.length = 0;
  refusal = undefined;
  auth.session = null;
  const { port } = server.address() as AddressInfo;
  // Set anew each time, because the last test points it at a port where no answer comes.
  env$.apiUrl.set(`http://127.0.0.1:${port}`);
});

it.each([
  ['invite.list', 'GET'],
  ['platform.users.search', 'POST'],
  ['onboarding.reverseGeocode', 'POST'],
])('joins at most ten calls of %s in a request by %s', async (path, method) => {
  await many(path);
  expect(seen.map((request) => [request.method, request.paths.length])).toEqual([
    [method, 10],
    [method, 1],
  ]);
});

it('sends calls that wait on the server outside of any batch', async () => {
  await Promise.all(['deviceLink.watch', 'invite.list', 'platform.alerts', 'deviceLink.poll'].map(query));
  // Four requests for four calls: no two of them shared one.
  expect(seen.map(({ paths }) => paths)).toHaveLength(4);
});

it('sends the user’s access token, and which application calls', async () => {
  await query('alerts.list');
  expect(seen[0]?.headers).toMatchObject({ 'x-quorvelane-variant': 'web' });
  // Without a session the header is missing altogether, rather than holding an empty token.
  expect(seen[0]?.headers.authorization).toBeUndefined();
  auth.session = makeSession('rana');
  await query('alerts.list');
  expect(seen[1]?.headers.authorization).toBe(`Bearer ${auth.session.access_token}`);
});

it('reports once that the server refused the session, and still fails', async () => {
  refusal = { status: 401, code: 'UNAUTHORIZED' };
  // The signal is a counter that isn't reset between tests, so only its increase counts.
  const before = authFailureSignal$.peek();
  await expect(query('invite.list')).rejects.toMatchObject({ data: { code: 'UNAUTHORIZED' } });
  expect(authFailureSignal$.peek()).toBe(before + 1);
});

it("puts the session's token in place of the caller's", async () => {
  auth.session = makeSession('rana');
  // The caller's `Authorization` is overwritten while its other headers are kept. Node reports
  // header names in lower case.
  await fetchWithSupabaseToken(`${env$.apiUrl.peek()}/trpc/file`, { headers: { Authorization: 'mine', 'X-A': '1' } });
  expect(seen[0]?.headers).toMatchObject({ authorization: `Bearer ${auth.session.access_token}`, 'x-a': '1' });
});

/**
 * Turns a rejection into a value. A call that succeeds gives undefined, which fails the checks on
 * its message.
 */
const failureOf = (call: Promise<unknown>) =>
  call.then(
    () => undefined,
    (error: Error) => error,
  );

it('says in Arabic that no answer came, and leaves refusals and cancelled calls as they are', async () => {
  // A refusal carries `data` from the server, so it counts as answered and keeps its own message.
  refusal = { status: 400, code: 'BAD_REQUEST' };
  const refused = await failureOf(query('invite.list'));
  expect([isUnanswered(refused), refused?.message]).toEqual([false, 'no']);
  const abort = new AbortController();
  const cancelled = failureOf(client.query('deviceLink.watch', {}, { signal: abort.signal }));
  // Aborting also leaves the error without `data`; only the aborted signal keeps `noAnswerLink`
  // from replacing the message.
  abort.abort();
  expect((await cancelled)?.message).toMatch(/abort/i);

  env$.apiUrl.set('http://127.0.0.1:9');
  // One ordinary call and one that is kept out of batches, so that both ways of sending are
  // covered.
  const lost = await Promise.all(['invite.list', 'deviceLink.watch'].map((path) => failureOf(query(path))));
  expect(lost.map((error) => [isUnanswered(error), error?.message])).toEqual([
    [true, NO_ANSWER],
    [true, NO_ANSWER],
  ]);
  // Only the message is replaced, so the original network error can still be found for diagnosis.
  expect(lost[0]?.cause).toMatchObject({ message: 'fetch failed' });
  expect(explainFailure(lost[0], 'لم تتغيّر الأدوار')).toBe(`لم تتغيّر الأدوار: ${NO_ANSWER}`);
});
