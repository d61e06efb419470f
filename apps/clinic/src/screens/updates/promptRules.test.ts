/*
 * Pins down the rules behind the update prompts as plain functions, with no rendering and no
 * clock: times and states are passed in as arguments. The tables cover how an update is named, how
 * long a snooze lasts, how retry delays grow, and which states keep an update required.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import type { UpdateResult, UpdateState } from '#/library/installOrUpdate/updateState';
import { isFailedCheck, isSnoozed, requiredRecheckDelay, staysRequired, updateKey } from './promptRules';

const result = (changes: Partial<UpdateResult> = {}): UpdateResult => ({
  type: 'web',
  status: 'UPDATE',
  level: 'required',
  missing: [],
  shouldForceUpdate: true,
  ...changes,
});
/**
 * Only versionCode enters the key; the other fields are filled in to satisfy the type.
 */
const apk = { versionCode: 120, downloadUrl: '', sha256: '', sizeBytes: 1, releaseNotesUrl: '', abi: '' };

// A web or ota update is named by its id, and a native one by its message. When there is neither,
// a question mark stands in for the version.
it.each([
  [{ type: 'ota', id: 'b2', message: 'new' }, 'ota:b2'],
  [{ type: 'apk', apk, message: '1.2' }, 'apk:120'],
  [{ type: 'native', message: '130' }, 'native:130'],
  [{ type: 'ota', message: null }, 'ota:?'],
] as const)('identifies an update by its kind and version: %j', (changes, key) => {
  expect(updateKey(result(changes))).toBe(key);
});

// Six hours are 21,600,000 ms. The snooze holds one millisecond before that and is over at exactly
// that point. A snooze for b1 does not cover b2, even with no time passed.
it.each([
  ['web:b2', 21_599_999, true],
  ['web:b2', 21_600_000, false],
  ['web:b1', 0, false],
])('snoozes one update for six hours: %s after %d ms', (key, passed, expected) => {
  expect(isSnoozed(result({ id: 'b2' }), { key, at: 1000 }, 1000 + passed)).toBe(expected);
});

// The delay doubles from 1 minute; a fifth failure would make it 16, so the limit of 15 applies,
// as it does after 60.
it('checks again after 15 minutes, and sooner after failures', () => {
  const minutes = [0, 1, 2, 3, 4, 5, 60].map((failures) => requiredRecheckDelay(failures) / MINUTE_MS);
  expect(minutes).toEqual([15, 1, 2, 4, 8, 15, 15]);
});

const nothing = { state: 'check_for_updates_done', result: null } as const;

// The two answers are independent: a fresh policy can end the requirement although the check was
// incomplete and still counts as a failure. A running download keeps the requirement without being
// one.
it.each<[string, UpdateState, boolean, boolean]>([
  ['a complete check that finds nothing', nothing, false, false],
  ['a lower level', { state: 'done', result: result({ level: 'optional' }) }, false, false],
  ['a source without an answer', { ...nothing, incomplete: true, policyFresh: false }, true, true],
  ['a fresh policy that requires nothing', { ...nothing, incomplete: true, policyFresh: true }, false, true],
  ['a fresh policy that does', { ...nothing, incomplete: true, policyFresh: true, policyRequired: true }, true, true],
  ['a failure', { state: 'check_for_updates_error', error: null }, true, true],
  ['a running download', { state: 'in_progress', progress: 0 }, true, false],
])('knows whether an update is still required after %s', (_, state, isRequired, isFailure) => {
  expect(staysRequired(true, state)).toBe(isRequired);
  // None of these states may start a requirement that was not there before.
  expect(staysRequired(false, state)).toBe(false);
  expect(isFailedCheck(state)).toBe(isFailure);
});
