/*
 * Runs one server over a small made-up web build in a temporary folder and checks what it sends:
 * status, text, and the headers for type, caching and compression. The files are written before
 * the server starts and go once it has stopped. In between, the tests only read, so they share
 * both and need no order.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type IncomingHttpHeaders, type OutgoingHttpHeaders, request } from 'node:http';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

const folder = mkdtempSync(join(tmpdir(), 'quorvelane-web-'));
/**
 * The twelve hex digits between `-` and `.js` fit the pattern for hashed names in `webBuild.ts`.
 * With a shorter or longer run of digits, this file would be sent with `no-cache`, and the case
 * that expects a year would fail.
 */
const script = '_expo/static/js/web/start-0b18e2f21244.js';

let server: TestServer;
beforeAll(async () => {
  // `secret.txt` lies beside the served folder `web`, so a path that climbs one level would reach
  // it. The packed copies are plain text and differ from each other, so that the text of an answer
  // tells which file was sent.
  const files = {
    'secret.txt': 'secret',
    'web/index.html': 'start page',
    'web/sw.js': 'worker',
    'web/version.json': '{"buildId":"b","capabilities":[]}',
    [`web/${script}`]: 'script',
    [`web/${script}.br`]: 'small script',
    [`web/${script}.gz`]: 'smaller script',
    'web/@powersync/worker.wasm': 'wasm',
  };
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true });
    writeFileSync(join(folder, name), text);
  }
  server = await startTestServer({ webRoot: join(folder, 'web') });
});
afterAll(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

type Answer = { status?: number; text: string; headers: IncomingHttpHeaders };

/** Unlike fetch, sends the path and the Host header as they are given, and unpacks nothing. */
const getFrom = (path: string, headers: OutgoingHttpHeaders = {}) =>
  new Promise<Answer>((resolve, reject) => {
    const { host, port } = new URL(server.url);
    request({ host: '127.0.0.1', port, path, headers: { host, ...headers } }, (response) => {
      let text = '';
      response.setEncoding('utf8').on('data', (part: string) => {
        text += part;
      });
      response.on('end', () => resolve({ status: response.statusCode, text, headers: response.headers }));
    })
      .on('error', reject)
      .end();
  });

const get = async (path: string, host = new URL(server.url).host) => {
  // Leaves only four fields, so that `toEqual` can compare the whole answer without headers such
  // as the date.
  const { headers, ...answer } = await getFrom(path, { host });
  return { ...answer, type: headers['content-type'], cache: headers['cache-control'] };
};

it.each([
  ['/', 'start page', /html/, 'no-cache'],
  ['/patients/0b18?tab=teeth', 'start page', /html/, 'no-cache'],
  ['/sw.js', 'worker', /javascript/, 'no-cache'],
  ['/version.json', '{"buildId":"b","capabilities":[]}', /json/, 'no-store'],
  ['/@powersync/worker.wasm', 'wasm', /wasm/, 'no-cache'],
  [`/${script}`, 'script', /javascript/, 'public, max-age=31536000, immutable'],
])('serves %s', async (path, text, type, cache) => {
  expect(await get(path)).toEqual({ status: 200, text, type: expect.stringMatching(type), cache });
});

it.each([
  ['gzip, deflate, br, zstd', 'br', 'small script'],
  ['gzip, deflate', 'gzip', 'smaller script'],
  ['identity', undefined, 'script'],
])('sends the packed copy that a browser reads: %s', async (accepted, encoding, text) => {
  const ask = (headers = {}) => getFrom(`/${script}`, { 'accept-encoding': accepted, ...headers });
  const { headers, ...answer } = await ask();
  expect(answer).toEqual({ status: 200, text });
  expect(headers['content-encoding']).toBe(encoding);
  expect(headers).toMatchObject({ vary: 'accept-encoding', 'content-type': expect.stringContaining('javascript') });
  // The last six bytes are `script` in all three files, so one expectation fits whichever copy is
  // sent.
  expect(await ask({ range: 'bytes=-6' })).toMatchObject({ status: 206, text: 'script' });
  expect(await ask({ 'if-modified-since': headers['last-modified'] })).toMatchObject({ status: 304, text: '' });
});

it.each(['/_expo/static/js/web/old-1.js', '/assets/old', '/@powersync/old', '/missing.png'])(
  'has no start page for the missing file %s',
  async (path) => {
    expect((await get(path)).status).toBe(404);
  },
);

// The ways up are written plainly, percent-encoded, behind a real folder and with a backslash.
// Only the text is compared, so a refusal passes as well as the start page.
it.each(['/../secret.txt', '/..%2fsecret.txt', '/%2e%2e/secret.txt', '/_expo/../../secret.txt', '/..\\secret.txt'])(
  'stays inside its folder for %s',
  async (path) => {
    expect((await get(path)).text).not.toBe('secret');
  },
);

it('does not send an unchanged file again', async () => {
  const address = `${server.url}/@powersync/worker.wasm`;
  const changedAt = (await fetch(address)).headers.get('last-modified') ?? '';
  const again = await fetch(address, { headers: { 'if-modified-since': changedAt } });
  expect([again.status, await again.text()]).toEqual([304, '']);
});

it('answers only to names of this machine', async () => {
  expect((await get('/', 'clinic.example')).status).toBe(403);
  // This name merely begins with `localhost`, so a comparison of beginnings would let it through.
  // The next case gives port 8080 wherever the server listens: the name decides, not the port.
  expect((await get('/outbox', 'localhost.clinic.example:3000')).status).toBe(403);
  expect((await get('/', '127.0.0.1:8080')).status).toBe(200);
});
