/*
 * Checks which conflicts relevantConflicts keeps, depending on whether the appointment is stored,
 * which fields were changed and when its start was entered.
 */
import { expect, it } from 'vitest';
import type { RuleKind, SchedulingConflict } from '../scheduling/schedulingContext';
import type { AppointmentFormValues } from './appointmentValues';
import { relevantConflicts } from './relevantConflicts';

/**
 * The kind past_time has to stay last: ALL.slice(0, 4) below stands for everything except it.
 */
const ALL: RuleKind[] = ['chair_conflict', 'doctor_conflict', 'patient_conflict', 'outside_hours', 'past_time'];
const conflicts = ALL.map((kind): SchedulingConflict => ({ kind, severity: 'warn', message: kind }));
const TEN = 600;

// The number is when the start was entered. At 605 the start of 600 was already over, so past_time
// stays; at 600 it was not yet, so it is dropped.
it.each<[string, boolean, (keyof AppointmentFormValues)[], number, RuleKind[]]>([
  ['a new appointment', false, [], TEN + 5, ALL],
  ['a new one whose time has come while the form was open', false, ['notes'], TEN, ALL.slice(0, 4)],
  ['a stored one whose note is corrected', true, ['notes'], TEN + 5, []],
  ['a stored one that gets another doctor', true, ['assigned_organization_member_id'], TEN + 5, ['doctor_conflict']],
  ['a stored one that becomes longer', true, ['duration_minutes'], TEN + 5, ALL],
])('chooses the warnings for %s', (_, isStored, changed, startSetAt, expected) => {
  const isChanged = (...names: (keyof AppointmentFormValues)[]) => names.some((name) => changed.includes(name));
  const relevant = relevantConflicts(conflicts, { isStored, startSetAt, startsAt: TEN, isChanged });
  expect(relevant.map(({ kind }) => kind)).toEqual(expected);
});
