/*
 * Holds one appointment, 10:00 to 10:30, still and moves only `now` around it. The menu cases and
 * the moved appointments share `window` and the two neighbouring days, so a change to these shifts
 * the expectations of three tests. The last two tests depend on no time at all.
 */
import { expect, it } from 'vitest';
import {
  type AppointmentStatus,
  getAppointmentStatusLabel,
  getLifecycleMenuStatuses,
  getSelectableLifecycleStatuses,
  isStatusFilterActive,
  reconcileStatusForTimeChange,
} from './appointmentStatus';

// Times without a zone are the device's own: a calendar day ends at its midnight.
const at = (time: string) => new Date(`2026-03-10T${time}`);
const window = { starts_at: at('10:00').toISOString(), ends_at: at('10:30').toISOString() };
/**
 * This and `dayAfter` lie one minute outside the day, which shows that `checked_in` depends on the
 * calendar day, not on the hours between.
 */
const dayBefore = new Date('2026-03-09T23:59');
const dayAfter = new Date('2026-03-11T00:01');

// Both bounds are inclusive: `completed` appears at exactly 10:00 and `no_show` at exactly 10:30.
it.each([
  [dayBefore, ['scheduled']],
  [at('00:01'), ['scheduled', 'checked_in']],
  [at('10:00'), ['scheduled', 'checked_in', 'completed']],
  [at('10:30'), ['scheduled', 'checked_in', 'completed', 'no_show']],
  [dayAfter, ['scheduled', 'completed', 'no_show']],
])('at %s an appointment from 10:00 to 10:30 may become %j', (now, statuses) => {
  expect(getSelectableLifecycleStatuses(window, now)).toEqual(statuses);
});

it('keeps the present status in the menu when it could no longer be chosen', () => {
  expect(getLifecycleMenuStatuses(window, 'checked_in', dayAfter)).toContain('checked_in');
  expect(getLifecycleMenuStatuses(window, 'completed', dayBefore)).toEqual(['scheduled', 'completed']);
  // `cancelled` isn't in the lifecycle order that gets filtered, so being current doesn't add it.
  expect(getLifecycleMenuStatuses(window, 'cancelled', dayBefore)).toEqual(['scheduled']);
});

it.each<[AppointmentStatus, Date, AppointmentStatus]>([
  ['completed', dayBefore, 'scheduled'],
  ['checked_in', dayAfter, 'scheduled'],
  ['completed', dayAfter, 'completed'],
  ['cancelled', dayBefore, 'cancelled'],
])('makes a moved appointment that was "%s" fit its new time', (status, now, expected) => {
  expect(reconcileStatusForTimeChange(status, window, now)).toBe(expected);
});

it('names a missing or unknown status like "scheduled"', () => {
  expect([null, 'unheard of', 'no_show'].map(getAppointmentStatusLabel)).toEqual(['مجدول', 'مجدول', 'لم يحضر']);
});

it('filters by any choice of statuses but that of all five', () => {
  // Only the length counts: 0 of 5 filters, 5 of 5 doesn't, whatever the strings are.
  expect([undefined, [], ['a', 'b', 'c', 'd', 'e']].map(isStatusFilterActive)).toEqual([false, true, false]);
});
