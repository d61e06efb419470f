/*
 * Pins down which update is taken from several candidates and how urgently it is asked for, first
 * for installed applications and then for the web page. The small builders make candidates and a
 * policy whose single gap "a" is closed by certain builds, and the rows state the decision as one
 * short text. The last test holds the application's own version against the list of capabilities.
 */
import { CLIENT_CAPABILITIES, type UpdatePolicy } from '@quorvelane/domain/clientCapabilities';
import { compareVersions } from '@quorvelane/domain/compareVersions';
import { expect, it } from 'vitest';
import app from '../../../app.json';
import { decideUpdate, decideWebUpdate, type UpdateCandidate } from './decideUpdate';

/**
 * The default bundle "b2" is not among those that close the gap in `policy`; rows that need a
 * fitting one pass "b9".
 */
const ota = (changes: Partial<UpdateCandidate> = {}): UpdateCandidate => ({
  type: 'ota',
  forced: false,
  bundleId: 'b2',
  ...changes,
});
const apk = (versionCode: number, forced = false): UpdateCandidate => ({ type: 'apk', forced, versionCode });
const play = (versionCode?: number): UpdateCandidate => ({ type: 'play', forced: false, versionCode });
/**
 * Bundle "B9" and native builds from 120 on close the gap, so 119 is just too old and 120 just
 * enough.
 */
const policy = (level: UpdatePolicy['level'], changes: Partial<UpdatePolicy> = {}): UpdatePolicy => ({
  level,
  missing: ['a'],
  satisfiedBy: {
    ota: { bundleIds: ['B9'] },
    store: { standalone: { minVersionCode: 120 }, play: { minVersionCode: 120 }, ios: { minVersion: '1.2' } },
  },
  ...changes,
});

// The expected text holds type, version code if there is one, level and missing capabilities. A
// candidate that closes no gap is "optional" with nothing missing, hence the space at the end. The
// fifth value is `online`: without a network "required" sinks to "recommended", unless the update
// is staged on the device.
it.each<[string, UpdateCandidate[], UpdatePolicy | null, string, boolean?]>([
  ['what fixes the gap, in its order', [ota(), play(130), apk(120)], policy('recommended'), 'apk 120 recommended a'],
  ['a bundle first, in any letter case', [apk(130), ota({ bundleId: 'b9' })], policy('required'), 'ota required a'],
  ['our package when both are as new', [apk(130), play(130)], null, 'apk 130 optional '],
  ['the newer native build', [apk(129), play(130)], null, 'play 130 optional '],
  ['a number before none', [play(), apk(1)], null, 'apk 1 optional '],
  ['a bundle that fixes nothing', [ota()], policy('required'), 'ota optional '],
  ['what the source demands', [apk(120, true)], policy('recommended'), 'apk 120 required a'],
  ['what is not enough, but no more urgently', [apk(119)], policy('required'), 'apk 119 optional '],
  [
    'only what is pushed',
    [apk(120)],
    policy('recommended', { missing: ['a', 'b'], pushing: ['a'] }),
    'apk 120 recommended a',
  ],
  [
    'no gap where nothing is missing',
    [apk(120)],
    policy('required', { missing: [], pushing: ['a'] }),
    'apk 120 optional ',
  ],
  [
    'a newer version for iPhones',
    [{ type: 'appstore', forced: false, version: '1.2.0' }],
    policy('required'),
    'appstore required a',
  ],
  ['less without a network', [apk(120)], policy('required'), 'apk 120 recommended a', false],
  [
    'what lies on the device already',
    [ota({ bundleId: 'b9', staged: true })],
    policy('required'),
    'ota required a',
    false,
  ],
])('takes %s', (_, candidates, known, expected, online = true) => {
  const decision = decideUpdate(candidates, known, { online });
  // The fallback lets a null decision fail in the comparison below, not here while destructuring.
  const { type, versionCode } = decision?.candidate ?? {};
  expect([type, ...(versionCode ? [versionCode] : []), decision?.level, decision?.missing.join()].join(' ')).toBe(
    expected,
  );
});

it('takes nothing where nothing is offered', () => {
  expect(decideUpdate([], policy('required'), { online: true })).toBeNull();
});

// With "a" and "b" missing, a build that supports only "a" is required if just "a" is pushed, but
// optional if nothing narrows the gap. A build that doesn't tell its capabilities counts as no
// help.
it.each([
  [policy('required', { missing: ['a', 'b'], pushing: ['a'] }), ['a'], 'required a'],
  [policy('required', { missing: ['a', 'b'] }), ['a'], 'optional '],
  [policy('required'), undefined, 'optional '],
  [policy('none'), ['a'], 'optional '],
  [null, ['a'], 'optional '],
])('asks for the next build of the page as much as it helps (%#)', (known, supported, expected) => {
  const { level, missing } = decideWebUpdate(known, supported);
  expect(`${level} ${missing.join()}`).toBe(expected);
});

it('has a version that tells the server that the application has all capabilities', () => {
  // Collects the capabilities whose `since` lies after the application's version. With version
  // 1.2.0, one that came in 1.3.0 would be listed and fail the test.
  const later = Object.values(CLIENT_CAPABILITIES).filter(({ since }) => compareVersions(app.expo.version, since) < 0);
  expect(later).toEqual([]);
});
