/*
 * Tests what the base procedures do around a handler: who is let through, when that is judged, how
 * calls take turns, what happens to abandoned requests and what an error reveals. A small router
 * with one procedure for each case runs inside tRPC's fetch handler, with the services of a real
 * test server but without a network in between. Plain queries go through call, which encodes the
 * input and decodes the reply; tests that need their own body or abort signal use answer directly.
 */
import { setTimeout } from 'node:timers/promises';
import { fetchRequestHandler } from '@trpc/server/adapters/fetch';
import superjson from 'superjson';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { z } from 'zod';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { ApiError } from './ApiError.ts';
import { member, open, router, signedIn } from './base.ts';

const testRouter = router({
  whoAmI: signedIn.query(({ ctx }) => ctx.session.userId),
  patients: member('patients.view').query(({ ctx }) => ctx.member.memberId),
  change: signedIn.mutation(() => 'changed'),
  money: member('insights.view').query(({ ctx }) => ctx.member.memberId),
  count: open.input(z.object({ count: z.number() })).query(({ input }) => input.count),
  busy: open.query(() => {
    throw new ApiError('TOO_MANY_REQUESTS', { retryAfterSeconds: 30 }, 'انتظر قليلًا');
  }),
  broken: open.query(() => {
    // Made up to look like a database fault with a path in it, so that the last test can show that
    // none of it gets out.
    throw new Error('near "selct": syntax error in /home/clinic/secret');
  }),
});

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

type Answer = {
  status: number;
  data?: unknown;
  error?: { message: string; data: Record<string, unknown> };
  text: string;
};

const answer = async (request: Request, person?: TestPerson): Promise<Response> => {
  const { services } = server;
  // The token is verified here, before the handler sees the request. Without a person the session
  // stays undefined, as for a visitor who is not signed in.
  const session = person && (await services.accounts.verifyAccessToken(await person.accessToken()));
  return fetchRequestHandler({
    endpoint: '',
    req: request,
    router: testRouter,
    createContext: () => ({ services, session, client: {}, address: '', origin: 'http://localhost' }),
  });
};

const call = async (path: string, input: unknown = {}, person?: TestPerson): Promise<Answer> => {
  const address = new URL(`http://localhost/${path}`);
  address.searchParams.set('input', superjson.stringify(input));
  const response = await answer(new Request(address), person);
  const text = await response.text();
  // A reply holds either a result or an error; the other one stays undefined in the answer.
  const { result, error } = JSON.parse(text);
  return {
    status: response.status,
    data: result && superjson.deserialize(result.data),
    error: error && superjson.deserialize(error),
    text,
  };
};

it('lets only signed-in people and members with the right through', async () => {
  const clinic = await server.makeClinic({ owner: ['owner'], assistant: ['assistant'] });
  const stranger = await server.makePerson();
  const { organizationId } = clinic;
  const { owner, assistant } = clinic.members;

  expect((await call('whoAmI')).status).toBe(401);
  expect((await call('whoAmI', {}, owner)).data).toBe(owner.userId);
  expect((await call('patients', { organizationId }, assistant)).data).toBe(assistant.memberId);
  expect((await call('money', { organizationId }, assistant)).error?.data.code).toBe('FORBIDDEN');
  expect((await call('money', { organizationId }, owner)).data).toBe(owner.memberId);
  // A stranger to the clinic gets the same code as a member who lacks the right.
  expect((await call('patients', { organizationId }, stranger)).error?.data.code).toBe('FORBIDDEN');
});

it('judges a request only once its whole body has arrived', async () => {
  const person = await server.makePerson();
  const { accounts } = server.services;
  const sendSlowly = async (meanwhile: () => void) => {
    // The JSON arrives in two halves, and meanwhile runs between them. The stream starts as soon
    // as it is built, so the 50 ms must also cover the token check in answer, which has to succeed
    // before the sessions are ended.
    const body = new ReadableStream({
      start: async (controller) => {
        controller.enqueue(new TextEncoder().encode('{"json":'));
        await setTimeout(50);
        meanwhile();
        controller.enqueue(new TextEncoder().encode('{}}'));
        controller.close();
      },
    });
    const headers = { 'content-type': 'application/json' };
    // Node requires duplex for a request whose body is a stream.
    const details = { method: 'POST', headers, body, duplex: 'half' } as RequestInit;
    return (await answer(new Request('http://localhost/change', details), person)).status;
  };
  expect(await sendSlowly(() => {})).toBe(200);
  // The session was still valid when the context was made, so a 401 shows that it is checked again
  // after the body is complete.
  expect(await sendSlowly(() => accounts.endSessions(person.userId))).toBe(401);
});

it('serves others between the calls that somebody sends at once', async () => {
  const [flood, rana] = [await server.makePerson(), await server.makePerson()];
  const served: TestPerson[] = [];
  const ask = async (person: TestPerson) => {
    await call('whoAmI', {}, person);
    served.push(person);
  };
  // People are recorded in the order in which their calls finish. Rana asks last, after 100 calls
  // of somebody else; served strictly in turn, she would be at index 100.
  await Promise.all([...Array.from({ length: 100 }, () => ask(flood)), ask(rana)]);
  expect(served.indexOf(rana)).toBeLessThan(10);
});

it('spares the reads that nobody waits for any more, and still makes the changes', async () => {
  const person = await server.makePerson();
  const sendAndLeave = async (path: string, details: RequestInit = {}) => {
    const page = new AbortController();
    const answered = answer(new Request(`http://localhost/${path}`, { ...details, signal: page.signal }), person);
    // answer is still waiting for the token at this point, so the handler receives a request that
    // is already aborted.
    page.abort();
    return (await answered).status;
  };
  const headers = { 'content-type': 'application/json' };
  // The query fails instead of running, while the mutation below completes although its caller has
  // left.
  expect(await sendAndLeave('whoAmI')).toBe(500);
  expect(await sendAndLeave('change', { method: 'POST', headers, body: '{"json":{}}' })).toBe(200);
});

it('sends the sentence and the details of a refusal', async () => {
  expect((await call('busy')).error).toMatchObject({
    message: 'انتظر قليلًا',
    data: { code: 'TOO_MANY_REQUESTS', retryAfterSeconds: 30, isUserFacing: true },
  });
});

it('answers refused inputs and faults with a bare code, without any internals', async () => {
  expect((await call('count', { count: 'many' })).error?.message).toBe('bad_request');
  const broken = await call('broken');
  // The whole error is compared, so any additional field with a value, such as a stack, would fail
  // the test. Nor is it marked as user-facing, unlike the refusal above.
  expect(broken.error).toEqual({
    message: 'internal_server_error',
    code: expect.any(Number),
    data: { code: 'INTERNAL_SERVER_ERROR', httpStatus: 500, path: 'broken' },
  });
});
