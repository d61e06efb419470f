/*
 * Checks how urgently a build is told to update, from the bare rule in `updatePolicyOf` up to the
 * answers over HTTP. One server runs for all the tests and serves a temporary folder, where
 * `publish` replaces `version.json` as a new web build would. `askAs` then asks for the policy in
 * the name of a given bundle. The steps of the long test build on one another: builds, levels and
 * the restart carry over from line to line.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { CLIENT_CAPABILITIES, type UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';
import { capabilityLevelsOf } from './capabilityLevels.ts';
import { updatePolicyOf } from './updatePolicyOf.ts';

const webRoot = mkdtempSync(join(tmpdir(), 'quorvelane-web-'));
/**
 * Overwrites the same file each time, so an earlier build can afterwards be known from the store
 * alone.
 */
const publish = (buildId: string, capabilities: string[]) =>
  writeFileSync(join(webRoot, 'version.json'), JSON.stringify({ buildId, capabilities }));

let server: TestServer;
let person: TestPerson;
beforeAll(async () => {
  // Comes before the start, so that the server finds a build to note as soon as it looks.
  publish('first', []);
  server = await startTestServer({ webRoot });
  person = await server.makePerson();
});
afterAll(async () => {
  await server.stop();
  rmSync(webRoot, { recursive: true });
});

const askAs = async (bundle: string): Promise<UpdatePolicy> => {
  const headers = { authorization: `Bearer ${await person.accessToken()}`, 'x-quorvelane-bundle': bundle };
  const answer = await fetch(`${server.url}/trpc/appUpdates.policy`, { headers });
  return (await answer.json()).result.data.json;
};

const everything = Object.keys(CLIENT_CAPABILITIES);
const levels = { a: 'optional', b: 'recommended', c: 'required', d: 'required' } as const;

// The expected text reads "level: pushing of missing". With `c` alone supported, `a`, `b` and `d`
// are missing; `d` is the one among them that is required, hence "required: d of a,b,d".
it.each([
  ['nothing from a build that nobody knows', undefined, 'none: '],
  ['nothing from one that lacks nothing', ['a', 'b', 'c', 'd', 'old'], 'none: '],
  ['the most urgent first', ['c'], 'required: d of a,b,d'],
  ['what is only recommended', ['c', 'd'], 'recommended: b of a,b'],
  ['what can wait', ['b', 'c', 'd'], 'optional: a of a'],
])('asks for %s', (_, supported, expected) => {
  const { level, missing, pushing, satisfiedBy } = updatePolicyOf(levels, supported);
  expect(`${level}: ${pushing ? `${pushing} of ${missing}` : missing}`).toBe(expected);
  // `satisfiedBy` is left out when nothing is missing; otherwise it is there, though empty.
  expect(satisfiedBy !== undefined).toBe(missing.length > 0);
});

it('knows what each published build can, also after the next one took its place, and heeds the level that was set', async () => {
  expect(await askAs('first')).toMatchObject({ level: 'optional', missing: everything });
  expect(await askAs('elsewhere')).toEqual({ level: 'none', missing: [] });
  const chosen = capabilityLevelsOf(server.services.store);
  chosen.set('whole_transactions', 'required', 'Old copies lose halves of payments');

  publish('second', everything);
  // The restart makes the server read the file at once. It also shows that `first`, whose file is
  // gone, and the chosen level outlast the process.
  await server.restart();
  expect(await askAs('second')).toEqual({ level: 'none', missing: [] });
  expect(await askAs('first')).toMatchObject({ level: 'required', satisfiedBy: {} });

  publish('third', []);
  // No restart this time: the file is looked at every 2000 ms, and until then `third` is unknown
  // and gets "none". Eight seconds leave room for several looks.
  await vi.waitFor(async () => expect(await askAs('third')).toMatchObject({ level: 'required' }), { timeout: 8000 });
  // Taken afresh from the services, because `chosen` was made from the store before the restart.
  capabilityLevelsOf(server.services.store).clear('whole_transactions');
  expect(await askAs('first')).toMatchObject({ level: 'optional' });
});

it.each([
  ['/apk-updates/latest?abi=arm64-v8a&currentVersionCode=120', 204, ''],
  ['/apk-updates/latest?abi=arm64-v8a&currentVersionCode=new', 400, 'Bad Request'],
  ['/apk-updates/latest', 400, 'Bad Request'],
  ['/hot-updater/fingerprint/android/abc/production/1/2', 200, 'null'],
])('tells phones at %s that there is nothing new', async (path, status, text) => {
  const answer = await fetch(server.url + path);
  expect([answer.status, await answer.text()]).toEqual([status, text]);
});
