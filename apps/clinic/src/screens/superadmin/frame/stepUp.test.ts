/*
 * Tests the judgement of second factors at a fixed time, and the sentences that explain which
 * roles hold a permission.
 */
import { expect, it } from 'vitest';
import { explainPermission } from './explainPermission';
import { judgeStepUp } from './judgeStepUp';

const NOW = new Date('2026-12-22T10:00:00Z');
const seconds = NOW.getTime() / 1000;
/**
 * `age` is in seconds before NOW, so -10 gives a factor that lies ten seconds in the future.
 */
const token = (aal: string, method: string, age: number) =>
  `x.${btoa(JSON.stringify({ aal, amr: [{ method, timestamp: seconds - age }] }))}.x`;
const guarded = { on: 'signup_reviews', action: 'decide' };

// A code of null means satisfied. The ages 300 and 301 pin the limit of five minutes, which is
// itself still fresh. A password at aal2 is stale rather than missing, because the level is judged
// before the methods.
it.each([
  ['a factor of five minutes ago', null, token('aal2', 'mfa/phone', 300)],
  ['a factor of one second more', 'mfa_stale', token('aal2', 'mfa/phone', 301)],
  ['a factor from the future', 'mfa_stale', token('aal2', 'totp', -10)],
  ['a password alone', 'mfa_stale', token('aal2', 'password', 0)],
  ['the lower level', 'mfa_required', token('aal1', 'totp', 0)],
  ['no session', 'mfa_required', undefined],
  ['a token that nobody can read', 'mfa_required', 'x.%%%.x'],
])('with %s, the reason to ask for a factor is %s', (_, code, session) => {
  const { isSatisfied, reason } = judgeStepUp(guarded, session, NOW);
  expect([isSatisfied, reason?.code ?? null]).toEqual([code === null, code]);
});

it('demands no second factor for a permission without a rule', () => {
  expect(judgeStepUp({ on: 'users', action: 'update' }, undefined, NOW).isSatisfied).toBe(true);
});

it('names the roles that have a permission', () => {
  expect(explainPermission({ on: 'users', action: 'read' })).toContain('مالك المنصّة والموزّع والدعم الفنّي.');
  // The full stop belongs to the check: it shows that no further role follows the owner.
  expect(explainPermission({ on: 'admins', action: 'grant' })).toContain('لـ: مالك المنصّة.');
  expect(explainPermission({ on: 'users', action: 'juggle' })).toBe('هذا الإجراء غير متاح لأي دور على المنصّة.');
});
