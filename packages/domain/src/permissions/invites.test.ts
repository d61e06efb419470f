/*
 * Checks how invitation data from outside is read: stored metadata, typed codes, error objects and
 * email addresses. The shared expectation is that unusable input gives null, undefined or false
 * and doesn't throw.
 */
import { expect, it } from 'vitest';
import {
  extractInviteFormValues,
  inviteRefusalReasonOf,
  isAwaitingCodeMarked,
  isPlausibleEmail,
  normalizeInviteCodeInput,
  retryAfterSecondsOf,
} from '../teamPolicies.ts';

/**
 * Turns the value into JSON text as many times as told; 0 leaves it as it is.
 */
const wrap = (value: unknown, times: number): unknown => (times === 0 ? value : wrap(JSON.stringify(value), times - 1));

// The reader unwraps at most two layers, so after three a string is left, which isn't a record and
// gives null. In the nonsense case `view` isn't a boolean, `chairs` isn't a record and `labs` is
// empty, so just `patients.add` survives.
it.each([
  ['plain', { formValues: { patients: { add: true } } }, { patients: { add: true } }],
  ['as text of text', wrap({ formValues: { patients: { add: true } } }, 2), { patients: { add: true } }],
  ['wrapped once too often', wrap({ formValues: { patients: { add: true } } }, 3), null],
  ['with values in text', { formValues: wrap({ patients: { add: true } }, 1) }, { patients: { add: true } }],
  [
    'with nonsense in it',
    { formValues: { patients: { add: true, view: 'yes' }, chairs: 5, labs: {} } },
    { patients: { add: true } },
  ],
  ['as a list', '[]', null],
  ['as null', 'null', null],
  ['unreadable', '{formValues', null],
])('reads the permissions of an invitation stored %s', (_, metadata, expected) => {
  expect(extractInviteFormValues(metadata)).toEqual(expected);
});

it('knows an invitation that waits for its code', () => {
  expect(isAwaitingCodeMarked('{"awaitingCode":true}')).toBe(true);
  // The text "true" is no mark: the flag must be the boolean itself.
  expect(isAwaitingCodeMarked('{"awaitingCode":"true"}')).toBe(false);
});

// Covers Arabic and Persian digits, separators and invisible direction marks, then one digit too
// few, one too many and a letter.
it.each([
  [' ١٢٣-٤٥٦ ٧٨ ', '12345678'],
  ['۱۲۳۴۵۶۷۸', '12345678'],
  ['\u206612345678\u2069', '12345678'],
  ['1234567', null],
  ['123456789', null],
  ['1234567a', null],
  [null, null],
])('reads the code %j as %j', (typed, code) => {
  expect(normalizeInviteCodeInput(typed)).toBe(code);
});

it('reads refusals, and nothing into other errors', () => {
  expect(inviteRefusalReasonOf({ data: { inviteReason: 'expired' } })).toBe('expired');
  for (const error of [{ data: { inviteReason: 'bored' } }, { data: null }, null, 'expired']) {
    expect(inviteRefusalReasonOf(error)).toBeNull();
  }
  // Zero is a valid wait and must not be lost as a falsy value.
  const waits = [12, 0, -1, Number.POSITIVE_INFINITY, '12'];
  expect(waits.map((retryAfterSeconds) => retryAfterSecondsOf({ data: { retryAfterSeconds } }))).toEqual([
    12,
    0,
    undefined,
    undefined,
    undefined,
  ]);
});

// Outer blanks are trimmed, but the domain needs a dot with text on both sides.
it.each([
  [' rana@clinic.sy ', true],
  ['rana@clinic', false],
  ['rana@clinic..sy', false],
  ['ra na@clinic.sy', false],
  ['rana@x@clinic.sy', false],
])('the address %j is plausible: %s', (text, expected) => {
  expect(isPlausibleEmail(text)).toBe(expected);
});
