/*
 * Pins down the rules that decide which code is shown and what is said when none can be. The cases
 * are mostly tables over pure functions, so each row is one combination of row, server answer,
 * error and access. The codes `old` and `renewed` differ by an hour in expiry, which is what makes
 * one newer than the other.
 */
import type { AbilityReason } from '@quorvelane/domain/permissions';
import { describe, expect, it } from 'vitest';
import {
  answeredInviteState,
  codeUnavailableReason,
  inviteAccess,
  isAwaitingCodeInvite,
  isNewerExpiry,
  mintedCodeStillNewest,
  shownCode,
} from './codeState';

const EARLY = '2026-03-01T10:00:00.000Z';
const LATE = '2026-03-01T11:00:00.000Z';
const old = { code: '11111111', codeExpiresAt: EARLY };
const renewed = { code: '22222222', codeExpiresAt: LATE };
/**
 * The server's answer that there is no code, unlike null, which stands for no answer yet.
 */
const none = { code: null, codeExpiresAt: null };

// Expiries are compared as moments, not as text: 12:00 at +02:00 is 10:00 UTC, the same as
// `EARLY`, so neither is newer. An unreadable date loses to a readable one, but any text beats a
// missing expiry, because that is checked before parsing.
it.each([
  [LATE, EARLY, true],
  [EARLY, LATE, false],
  [EARLY, '2026-03-01T12:00:00+02:00', false],
  [null, EARLY, false],
  [EARLY, undefined, true],
  ['soon', EARLY, false],
  ['soon', null, true],
  [EARLY, 'soon', true],
])('%s ends later than %s: %s', (a, b, isNewer) => {
  expect(isNewerExpiry(a, b)).toBe(isNewer);
});

it('keeps the code made here until the row carries a newer one', () => {
  const row = (code: string | null, code_expires_at: string | null) => ({ code, code_expires_at });
  expect(mintedCodeStillNewest(row('1', LATE), old)).toBeNull();
  // None of these rows replaces the code made here: the first has a later expiry but no code, the
  // second ends at the same time, and the third is empty.
  for (const synced of [row(null, LATE), row('1', EARLY), row(null, null)]) {
    expect(mintedCodeStillNewest(synced, old)).toBe(old);
  }
});

describe('which code is shown', () => {
  // Each case overrides only the fields it is about, so everything else counts as not known.
  const unknown = { fetched: null, minted: null, fetchError: null, syncedExpiry: null };
  it.each([
    ['the fetched one, when it is newer', { fetched: renewed, minted: old }, renewed],
    ['the one made here, when both end together', { fetched: { ...renewed, codeExpiresAt: EARLY }, minted: old }, old],
    ['the one made here, when the server has none yet', { fetched: none, minted: old }, old],
    ['none, when the first read is refused', { fetchError: 'forbidden' }, null],
    [
      'the one held, when a read fails and nothing is newer',
      { fetched: old, fetchError: 'other', syncedExpiry: EARLY },
      old,
    ],
  ] as const)('%s', (_, known, code) => {
    // A refused first read still gives 'show' with a null code: nothing was held, so nothing can
    // be withdrawn.
    expect(shownCode({ ...unknown, ...known })).toEqual({ kind: 'show', code });
  });

  it('is none after the right to it was lost, or while a newer one cannot be read', () => {
    expect(shownCode({ ...unknown, fetched: old, fetchError: 'forbidden' }).kind).toBe('withdrawn');
    // The code held ends at 10:00 and the row says 11:00, so a newer one exists. With an equal
    // expiry, as in the last case above, the held code would still be shown.
    expect(shownCode({ ...unknown, minted: old, fetchError: 'other', syncedExpiry: LATE }).kind).toBe('changed');
  });
});

describe('whether members may be added', () => {
  const denied: AbilityReason = { type: 'permission', code: 'denied', on: 'team_members', action: 'add' };
  const offline: AbilityReason = { type: 'connectivity', code: 'offline' };
  const locked: AbilityReason = { type: 'org_state', code: 'pending_deletion', scheduledFor: 1 };
  const archived: AbilityReason = { type: 'record_state', code: 'patient_archived' };
  // A permission reason settles the matter even if the checker says true, and being offline alone
  // takes nothing away. For a locked clinic or record the checker decides; if it is null, the
  // first such reason gives the state, so swapping `locked` and `archived` changes the result.
  it.each([
    [[], null, { kind: 'held' }],
    [[offline], false, { kind: 'held' }],
    [[locked, denied], true, { kind: 'not_held' }],
    [[offline, locked], true, { kind: 'held' }],
    [[locked], false, { kind: 'not_held' }],
    [[locked, archived], null, { kind: 'read_only', state: 'clinic_locked' }],
    [[archived, locked], null, { kind: 'read_only', state: 'record' }],
  ])('%j, held: %s', (reasons, isHeld, access) => {
    expect(inviteAccess(reasons, isHeld)).toEqual(access);
  });
});

// Access matters only for a refused read: 'other' gives the same pair whatever the access is.
it.each([
  ['other', 'not_held', 'unavailable', 'changed'],
  ['forbidden', 'not_held', 'no_permission', 'lost_permission'],
  ['forbidden', 'read_only', 'read_only', 'read_only'],
  ['forbidden', 'held', 'forbidden', 'withdrawn'],
] as const)('a read that failed as %s with access %s', (fetchError, access, before, after) => {
  // Runs each case without and then with a code held before, which matches the order of `before`
  // and `after`.
  expect([false, true].map((heldCode) => codeUnavailableReason({ fetchError, access, heldCode }))).toEqual([
    before,
    after,
  ]);
});

// A pending row counts as answered only if the invitation needs a code and the server replied that
// there is none. A null `fetched` means no reply yet, so it proves nothing.
it.each([
  ['accepted', true, none, 'accepted'],
  ['rejected', false, null, 'declined'],
  ['pending', true, none, 'answered'],
  ['pending', true, null, null],
  ['pending', true, old, null],
  ['pending', false, none, null],
])('an invitation that is %s, needs a code: %s, and has %j', (status, needsCode, fetched, state) => {
  expect(answeredInviteState({ status, needsCode, fetched })).toBe(state);
});

describe('an invitation without its first code', () => {
  // Meets every condition at once, so each case below can break a single one.
  const awaiting = {
    status: 'pending',
    code: null,
    code_expires_at: null,
    invited_email: null,
    invited_phone: null,
    metadata: '{"awaitingCode":true}',
  } as const;
  // A null status counts as pending, and the marker must be a real `true`: the text "true" is not
  // accepted.
  it.each([
    [{}, true],
    [{ status: null }, true],
    [{ status: 'accepted' }, false],
    [{ code_expires_at: LATE }, false],
    [{ invited_phone: '963944111222' }, false],
    [{ metadata: '{"awaitingCode":"true"}' }, false],
    [{ metadata: null }, false],
  ] as const)('%j: %s', (changes, isAwaiting) => {
    expect(isAwaitingCodeInvite({ ...awaiting, ...changes })).toBe(isAwaiting);
  });
});
