/*
 * Runs the helpdesk client against a fake fetch that gives a prepared answer, and checks the
 * request it sends, the data it returns and the error it throws. The error cases also ask whether
 * a retry is worthwhile, because callers decide that by the error's class and status.
 */
import { expect, it, vi } from 'vitest';
import { createSupportClient } from './createSupportClient';
import { isRetryableSupportError, SupportRateLimitError, SupportRequestError } from './SupportError';

/**
 * The two slashes at the end must disappear before the path is appended.
 */
const session = { userId: 'rana', baseUrl: 'https://help.test//', inboxId: 'inbox', sessionToken: 'token' };

/**
 * Takes a function rather than a response, so each request gets a fresh body, which can be read
 * just once.
 */
const makeClient = (answer: () => Response | Promise<Response>) => {
  const fetch = vi.fn<typeof globalThis.fetch>(async () => answer());
  const onSessionRejected = vi.fn();
  return {
    fetch,
    onSessionRejected,
    ...createSupportClient({ getSession: async () => session, fetch, onSessionRejected }),
  };
};

it('writes as the user, and hands back what the helpdesk stored', async () => {
  const client = makeClient(() => Response.json({ data: { uuid: 'm' } }));
  // The id has a slash and a space to prove that it stays one path segment, 'a%2Fb%20c'; the
  // spaces around the text are trimmed.
  expect(await client.sendMessage('a/b c', ' مرحبًا ')).toEqual({ uuid: 'm' });
  expect(client.fetch).toHaveBeenCalledExactlyOnceWith(
    'https://help.test/api/v1/widget/chat/conversations/a%2Fb%20c/message',
    expect.objectContaining({
      method: 'POST',
      body: '{"message":"مرحبًا"}',
      headers: expect.objectContaining({ Authorization: 'Bearer token', 'X-Libredesk-Inbox-ID': 'inbox' }),
    }),
  );
});

it('takes an answer without a list for an empty one', async () => {
  const client = makeClient(() => Response.json({ data: {} }));
  expect(await client.listConversations()).toEqual([]);
  expect(await client.getConversation('a')).toEqual({ messages: [] });
});

it('asks nobody without a session', async () => {
  const fetch = vi.fn();
  const client = createSupportClient({ getSession: async () => null, fetch });
  // Catching turns the rejection into a value whose name and retryability can be examined
  // together.
  const failure = await client.listConversations().catch((error) => error);
  expect([failure.name, isRetryableSupportError(failure)]).toEqual(['SupportUnavailableError', false]);
  expect(fetch).not.toHaveBeenCalled();
});

// Each row holds the answer, the end of the error's message, whether a retry may help, and how
// often the session is reported as rejected. The 1000 characters of the second row are cut to 200;
// the last row succeeds by its status but still fails for want of JSON.
it.each([
  [() => Promise.reject(new TypeError('offline')), 'Failed listing conversations: HTTP 0 — offline', true, 0],
  [() => new Response('x'.repeat(1000), { status: 500 }), `HTTP 500 — ${'x'.repeat(200)}`, true, 0],
  [() => new Response('', { status: 404 }), 'Failed listing conversations: HTTP 404', false, 0],
  [() => new Response('{}', { status: 401 }), 'HTTP 401 — {}', false, 1],
  [() => new Response('<html>'), 'HTTP 200 — response was not JSON', false, 0],
])('tells what went wrong, and whether it is worth another try (%#)', async (answer, text, isRetryable, rejections) => {
  const client = makeClient(answer);
  const failure = await client.listConversations().catch((error) => error);
  expect(failure).toBeInstanceOf(SupportRequestError);
  // Compares the end alone, as some rows leave out the part that names the operation.
  expect(failure.message.endsWith(text)).toBe(true);
  expect(isRetryableSupportError(failure)).toBe(isRetryable);
  expect(client.onSessionRejected).toHaveBeenCalledTimes(rejections);
});

// Seconds become milliseconds, so 1.5 gives 1500. A negative number or a date gives null, which
// means that the wait is unknown.
it.each([
  ['30', 30_000],
  [' 1.5 ', 1500],
  ['-5', null],
  ['Wed, 21 Oct 2026 07:28:00 GMT', null],
  ['', null],
])('reads how long to wait: "%s"', async (header, retryAfterMs) => {
  const client = makeClient(() => new Response('', { status: 429, headers: { 'Retry-After': header } }));
  const failure = await client.listConversations().catch((error) => error);
  expect(failure).toBeInstanceOf(SupportRateLimitError);
  // A rate limit is worth another try even when the wait is unknown.
  expect([failure.retryAfterMs, isRetryableSupportError(failure)]).toEqual([retryAfterMs, true]);
});
