/*
 * Runs the session module against a mocked `query` and the device's real store functions. The
 * module keeps its state between tests, so clinic, loaded session and stored copy are reset after
 * each one. Most steps prepare a stored session or an answer, call `loadSupportSession`, and judge
 * by the token and the number of queries whether the kept session or a new one was used.
 */
import { HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { CONTEXT_KEY, SESSION_KEY, sessionStoreOf } from './storedSession';
import {
  clearSupportSession,
  endSupportSession,
  loadSupportSession,
  type SupportSession,
  setSupportOrganizationId,
} from './supportSession';

const query = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { support: { session: { query } } } }));

const sessionOf = (userId: string, sessionToken = 'token') => ({
  userId,
  baseUrl: 'https://help.test',
  inboxId: 'inbox',
  sessionToken,
});

const keep = async (userId: string, session: unknown, context: unknown) => {
  await sessionStoreOf(userId).setItem(SESSION_KEY, JSON.stringify(session));
  await sessionStoreOf(userId).setItem(CONTEXT_KEY, JSON.stringify(context));
};
/**
 * Gives undefined, not an error, when nothing is stored: the text 'null' parses to null.
 */
const keptToken = async (userId: string) =>
  JSON.parse((await sessionStoreOf(userId).getItem(SESSION_KEY)) ?? 'null')?.sessionToken;

beforeEach(() => {
  // `setTimeout` stays real, so that a test can wait for pending promises while the clock stands
  // still.
  vi.useFakeTimers({ toFake: ['Date'] });
  query.mockReset();
});
afterEach(async () => {
  // Clearing a session leaves the clinic as it is. An unknown clinic also makes no session stale,
  // so no renewal starts here.
  setSupportOrganizationId(undefined);
  // The user is named because nothing may be loaded, and without a name the stored copy would
  // stay.
  await clearSupportSession('rana');
  vi.useRealTimers();
});

it('fetches a session once for simultaneous callers, and stores it', async () => {
  query.mockImplementation(async () => sessionOf('rana'));
  const answers = await Promise.all([loadSupportSession('rana'), loadSupportSession('rana')]);
  expect(answers).toEqual([sessionOf('rana'), sessionOf('rana')]);
  expect(query).toHaveBeenCalledExactlyOnceWith(undefined);
  expect(await keptToken('rana')).toBe('token');
});

it.each([
  sessionOf('sami'),
  { ...sessionOf('rana'), baseUrl: 'ftp://help.test' },
  { ...sessionOf('rana'), inboxId: '' },
])('refuses a kept session that is not this user’s or leads nowhere (%#)', async (session) => {
  await keep('rana', session, null);
  query.mockResolvedValue(sessionOf('rana', 'new'));
  expect((await loadSupportSession('rana'))?.sessionToken).toBe('new');
});

it('uses an old session at once, and renews it in the background for the open clinic', async () => {
  // Thirteen hours exceed the limit of twelve, but while the clinic is unknown no session counts
  // as stale.
  await keep('rana', sessionOf('rana', 'old'), { organizationId: 'a', mintedAt: Date.now() - 13 * HOUR_MS });
  query.mockResolvedValue(sessionOf('rana', 'new'));
  expect((await loadSupportSession('rana'))?.sessionToken).toBe('old');
  expect(query).not.toHaveBeenCalled();

  // The clinic equals the stored one, so age alone causes this renewal.
  setSupportOrganizationId('a');
  await vi.waitFor(async () => expect((await loadSupportSession('rana'))?.sessionToken).toBe('new'));
  expect(query).toHaveBeenCalledExactlyOnceWith({ organizationId: 'a' });
  setSupportOrganizationId(null);
  await vi.waitFor(() => expect(query).toHaveBeenLastCalledWith(undefined));
});

it('goes on with the older session when renewing fails, and lets ten minutes pass', async () => {
  await keep('rana', sessionOf('rana', 'old'), { organizationId: 'a', mintedAt: Date.now() });
  await loadSupportSession('rana');
  query.mockRejectedValue(new Error('away'));
  setSupportOrganizationId('b');
  await vi.waitFor(() => expect(query).toHaveBeenCalledOnce());
  // Lets the rejected renewal finish, which sets the pause, before the session is asked for again.
  await new Promise((resolve) => setTimeout(resolve));
  expect((await loadSupportSession('rana'))?.sessionToken).toBe('old');
  expect(query).toHaveBeenCalledOnce();
  vi.setSystemTime(Date.now() + 10 * MINUTE_MS);
  await loadSupportSession('rana');
  expect(query).toHaveBeenCalledTimes(2);
});

it('retries with growing pauses while the server can’t be reached', async () => {
  query.mockRejectedValue(new Error('away'));
  const start = Date.now();
  const askedAfter: number[] = [];
  for (let seconds = 0; seconds <= 2400; seconds += 30) {
    vi.setSystemTime(start + seconds * 1000);
    const { length } = query.mock.calls;
    expect(await loadSupportSession('rana')).toBeNull();
    if (query.mock.calls.length > length) askedAfter.push(seconds);
  }
  // The pause doubles from 30 seconds up to 600: 0 + 30 = 30, + 60 = 90, + 120 = 210, + 240 = 450,
  // + 480 = 930, then + 600 twice.
  expect(askedAfter).toEqual([0, 30, 90, 210, 450, 930, 1530, 2130]);
});

it('ends a refused session only once, however many requests were refused', async () => {
  query.mockResolvedValueOnce(sessionOf('rana', 'old')).mockResolvedValue(sessionOf('rana', 'new'));
  const old = (await loadSupportSession('rana')) as SupportSession;
  await endSupportSession(old);
  const next = loadSupportSession('rana');
  // Nothing is loaded while the next session is on its way, so this late refusal doesn't cancel
  // that request.
  await endSupportSession(old);
  expect((await next)?.sessionToken).toBe('new');
  await endSupportSession(old);
  expect([(await loadSupportSession('rana'))?.sessionToken, query.mock.calls.length]).toEqual(['new', 2]);
});

it('discards a session that arrives after the user has signed out', async () => {
  let answer: (session: unknown) => void = () => {};
  query.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  const loading = loadSupportSession('rana');
  // Signing out must fall into the time of the request; the stored session is read before it.
  await vi.waitFor(() => expect(query).toHaveBeenCalledOnce());
  await clearSupportSession('rana');
  answer(sessionOf('rana', 'late'));
  expect(await loading).toBeNull();
  expect(await keptToken('rana')).toBeUndefined();
});
