/*
 * Pins down which of two instants, agreement or opt-out, decides about reminders.
 */
import { expect, it } from 'vitest';
import { hasEffectiveReminderConsent, isReminderOptOutActive } from './reminderConsent.ts';

/**
 * With its offset, the second is 11:00 UTC, one hour after the first. When both instants are
 * equal, the opt-out wins.
 */
const [early, late] = ['2026-01-01T10:00:00.000Z', '2026-01-01T13:00:00+02:00'];

it.each([
  [null, null, false, false],
  [null, early, false, true],
  [early, null, true, false],
  [late, early, true, false],
  [early, late, false, true],
  [early, early, false, true],
])('agreed %s, opted out %s: may be reminded %s, stopped %s', (agreed, optedOut, mayBeReminded, isStopped) => {
  const patient = { agreed_to_reminders_at: agreed, reminders_opted_out_at: optedOut };
  expect(hasEffectiveReminderConsent(patient)).toBe(mayBeReminded);
  expect(isReminderOptOutActive(patient)).toBe(isStopped);
});
