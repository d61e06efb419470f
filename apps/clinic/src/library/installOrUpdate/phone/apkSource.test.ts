/*
 * Checks how `checkApkSource` reads the answers of the update feed and which package it asks for.
 * A stubbed `fetch` records each address and hands out the prepared answers in order. The main
 * distinction is between a feed that has nothing new and one that gave no usable answer: both
 * return null, but only the second calls `onFailure`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { checkApkSource } from './apkSource';
import { phone, announcedRelease as release } from './fixtures/fakeUpdates';

vi.mock('#/device/updates', () => import('./fixtures/fakeUpdates'));

const answers: (Response | Error)[] = [];
const addresses: string[] = [];

beforeEach(() => {
  addresses.length = 0;
  answers.length = 0;
  vi.stubGlobal('fetch', async (address: string) => {
    addresses.push(address);
    const answer = answers.shift();
    // A prepared response is returned; a prepared error is thrown, as `fetch` does when there is
    // no network.
    if (answer instanceof Response) return answer;
    throw answer;
  });
});
afterEach(() => vi.unstubAllGlobals());

const json = (body: object) => Response.json(body);
/**
 * The body must be null, because a `Response` with status 204 refuses any other.
 */
const status = (code: number) => new Response(null, { status: code });
const outage = () => new Error('No network');

// Cases with two answers need the second attempt: a 5xx status, an outage or a body that isn't
// JSON is retried. A 404 or a release of the wrong shape ends the check at once.
it.each<[string, (Response | Error)[], 'release' | 'nothing' | 'unknown']>([
  ['a newer release', [json(release)], 'release'],
  ['none', [status(204)], 'nothing'],
  ['the release that is installed', [json({ ...release, versionCode: 7, mandatory: true })], 'nothing'],
  ['a refusal', [status(404)], 'unknown'],
  ['trouble that passes', [status(503), json(release)], 'release'],
  ['trouble that stays', [status(503), status(503)], 'unknown'],
  ['two outages', [outage(), outage()], 'unknown'],
  ['an outage and trouble', [outage(), status(503)], 'unknown'],
  ['the page of a hotel', [new Response('<html>'), json(release)], 'release'],
  ['a number that is a text', [json({ ...release, versionCode: '20' })], 'unknown'],
  ['a release without notes', [json({ ...release, releaseNotesUrl: undefined })], 'unknown'],
  ['a file outside of its folder', [json({ ...release, version: '/../../databases/x' })], 'unknown'],
  ['a file of the phone itself', [json({ ...release, downloadUrl: 'file:///data/x.apk' })], 'unknown'],
])('understands %s', async (_, given, expected) => {
  answers.push(...given);
  const onFailure = vi.fn();
  const found = await checkApkSource(7, { onFailure });
  expect(found).toEqual(expected === 'release' ? { ...release, abi: 'arm64-v8a' } : null);
  expect(onFailure).toHaveBeenCalledTimes(expected === 'unknown' ? 1 : 0);
  // Nothing may be left over, which proves that the retry took place where two answers were given.
  expect(answers).toEqual([]);
});

// The first match in the code's own order of preference wins, and a processor with neither ARM
// variant gets the universal package.
it.each([
  [['arm64-v8a', 'armeabi-v7a'], 'arm64-v8a'],
  [['armeabi-v7a', 'armeabi'], 'armeabi-v7a'],
  [['x86_64', 'x86'], 'universal'],
])('asks for what the processor understands (%s)', async (abis, abi) => {
  phone.abis = abis;
  answers.push(status(204));
  await checkApkSource(7);
  expect(addresses).toEqual([expect.stringMatching(`/apk-updates/latest\\?abi=${abi}&currentVersionCode=7$`)]);
});
