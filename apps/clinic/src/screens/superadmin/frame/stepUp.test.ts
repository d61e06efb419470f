import { expect, it } from 'vitest';
import { explainPermission } from './explainPermission';
import { judgeStepUp } from './judgeStepUp';

const NOW = new Date('2026-12-22T10:00:00Z');
const seconds = NOW.getTime() / 1000;
const token = (aal: string, method: string, age: number) =>
  `x.${btoa(JSON.stringify({ aal, amr: [{ method, timestamp: seconds - age }] }))}.x`;
const guarded = { on: 'signup_reviews', action: 'decide' };

it.each([
  ['a factor of five minutes', token('aal2', 'mfa/phone', 300), null],
  ['one second more', token('aal2', 'mfa/phone', 301), 'mfa_stale'],
  ['one from the future', token('aal2', 'totp', -10), 'mfa_stale'],
  ['a password alone', token('aal2', 'password', 0), 'mfa_stale'],
  ['the lower level', token('aal1', 'totp', 0), 'mfa_required'],
  ['no session', undefined, 'mfa_required'],
  ['a token that nobody can read', 'x.%%%.x', 'mfa_required'],
])('asks again after %s: %s', (_, session, code) => {
  const { isSatisfied, reason } = judgeStepUp(guarded, session, NOW);
  expect([isSatisfied, reason?.code ?? null]).toEqual([code === null, code]);
});

it('demands no second factor for a permission without a rule', () => {
  expect(judgeStepUp({ on: 'users', action: 'update' }, undefined, NOW).isSatisfied).toBe(true);
});

it('names the roles that have a permission', () => {
  expect(explainPermission({ on: 'users', action: 'read' })).toContain('مالك المنصّة والموزّع والدعم الفنّي.');
  expect(explainPermission({ on: 'admins', action: 'grant' })).toContain('لـ: مالك المنصّة.');
  expect(explainPermission({ on: 'users', action: 'juggle' })).toBe('هذا الإجراء غير متاح لأي دور على المنصّة.');
});
