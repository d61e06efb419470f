/*
 * Takes a visit through its steps: remembered, settled for somebody with a clinic, then taken.
 * Times are passed in, so no clock is involved.
 */
import { afterEach, expect, it } from 'vitest';
import {
  forgetInviteVisit,
  INVITE_VISIT_TTL_MS,
  rememberInviteVisit,
  settleInviteVisit,
  takeInviteVisit,
} from './inviteVisit';

const OPENED = 1_000_000;
afterEach(forgetInviteVisit);

it.each([
  ['soon', 1, true],
  ['too late', INVITE_VISIT_TTL_MS, false],
  ['before it, by a clock that was changed', -1, false],
])('leads back at most once, and only soon after an invitation was opened: %s', (_, age, isLedBack) => {
  rememberInviteVisit(OPENED);
  const now = OPENED + age;
  // Not settled yet, so this answers false but keeps the visit.
  expect(takeInviteVisit({ now })).toBe(false);
  settleInviteVisit(true);
  expect(takeInviteVisit({ now })).toBe(isLedBack);
  settleInviteVisit(true);
  expect(takeInviteVisit({ now })).toBe(false);
});

it('leaves people without a clinic to their first steps', () => {
  rememberInviteVisit(OPENED);
  settleInviteVisit(false);
  // The visit is already forgotten, so a later yes can't bring it back.
  settleInviteVisit(true);
  expect(takeInviteVisit({ now: OPENED })).toBe(false);
});
