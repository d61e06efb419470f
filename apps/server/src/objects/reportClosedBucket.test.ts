/*
 * Starts a bucket with given CORS rules and then a server that uses it, and checks whether the
 * server reports the bucket on the console. Both are stopped after each case through a shared list
 * of clean-ups.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { startBucket } from '../test/startBucket.ts';
import { startTestServer } from '../test/startTestServer.ts';

const cleanUps: (() => Promise<void>)[] = [];
afterEach(async () => {
  // Emptying the list keeps a later case from stopping these again, and the reversed order stops
  // the server before its bucket.
  for (const cleanUp of cleanUps.splice(0).reverse()) await cleanUp();
  vi.restoreAllMocks();
});

const allow = (methods: string[], headers = '') =>
  `<AllowedOrigin>http://localhost:*</AllowedOrigin>${methods.map((method) => `<AllowedMethod>${method}</AllowedMethod>`).join('')}${headers}`;
const ANY_HEADER = '<AllowedHeader>*</AllowedHeader>';

it.each([
  ['no rules', true, undefined],
  [
    'a rule for others',
    true,
    `<AllowedOrigin>https://clinic.example</AllowedOrigin><AllowedMethod>PUT</AllowedMethod>`,
  ],
  ['a rule for fetching alone', true, allow(['GET'], ANY_HEADER)],
  ['a rule that lets no type be named', true, allow(['GET', 'PUT'])],
  ['the rule that it needs', false, allow(['GET', 'PUT'], ANY_HEADER)],
])('names a bucket with %s as it starts: %s', async (_what, isNamed, corsRule) => {
  const report = vi.spyOn(console, 'error').mockReturnValue();
  // Without a replacement the spy still sends the real requests. It has to be in place before the
  // server starts, or the first ones go uncounted.
  const answers = vi.spyOn(globalThis, 'fetch');
  const bucket = await startBucket({ corsRule });
  cleanUps.push(bucket.stop);
  const server = await startTestServer({ objectStorage: bucket.address });
  cleanUps.push(server.stop);
  // Two answers, for PUT and for GET: the report is decided only once both are in.
  await vi.waitFor(() =>
    expect(answers.mock.settledResults.filter(({ type }) => type === 'fulfilled').length).toBeGreaterThan(1),
  );
  // A settled answer is counted before the code that awaits it has gone on. Without this turn of
  // the event loop, the list of reports could be read too early.
  await new Promise((resolve) => setImmediate(resolve));
  expect(report.mock.calls.map(([where]) => where)).toEqual(isNamed ? ['OBJECT_STORAGE:'] : []);
  for (const call of report.mock.calls) expect(call.join(' ')).not.toContain('S3RVER');
});
