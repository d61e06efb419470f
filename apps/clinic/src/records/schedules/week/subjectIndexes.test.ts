/*
 * Checks which subjects count as changed, which members would be left without hours, and what is
 * reported of a save. The subjects are built from short texts such as `sunday 09:00-14:00`, by the
 * helpers that also make a form's subjects from stored rows.
 */
import { expect, it } from 'vitest';
import { harmlessProperties } from '#/library/tracking/harmlessProperties';
import { hoursRows } from '#test/hoursRows';
import { scheduleSavedProperties } from './scheduleSavedProperties';
import type { ScheduleSubject } from './scheduleWeek';
import { dirtySubjectIndexes, emptyCustomMemberIndexes } from './subjectIndexes';
import { memberSubject, orgStoredSubject } from './weekRows';

const clinic = (...periods: string[]) => orgStoredSubject(hoursRows(...periods));
const lina = (...periods: string[]) => memberSubject('lina', hoursRows(...periods));
/**
 * Closes each day but keeps its periods, which then no longer count as hours.
 */
const closed = (subject: ScheduleSubject): ScheduleSubject => ({
  ...subject,
  days: subject.days.map((day) => ({ ...day, status: 'closed' })),
});

const DAY = 'sunday 09:00-14:00';
it.each<[name: string, stored: ScheduleSubject, edited: ScheduleSubject, isChanged: boolean]>([
  ['the same hours in parts that touch', lina(DAY), lina('sunday 12:00-14:00', 'sunday 09:00-12:00'), false],
  ['another end', lina(DAY), lina('sunday 09:00-14:30'), true],
  ['another day', lina(DAY), lina('monday 09:00-14:00'), true],
  ['a day that is closed, though it keeps its periods', lina(DAY), closed(lina(DAY)), true],
  ["the clinic's hours instead of own ones", lina(DAY), { ...lina(DAY), followsClinic: true }, true],
  ['own hours that nobody has entered yet', lina(), { ...lina(), followsClinic: false }, false],
  ['hours proposed to a clinic without any', clinic(), clinic(DAY), true],
])('tells whether hours have changed: %s', (_, stored, edited, isChanged) => {
  expect(dirtySubjectIndexes({ subjects: [stored] }, { subjects: [edited] })).toEqual(isChanged ? [0] : []);
});

it('compares each member with themselves while the lists differ', () => {
  // The first is only in the edited list and the second only in the stored one, so neither is
  // compared. The member in both has index 2 in the stored list and 1 in the edited one.
  const [sami, rana] = [memberSubject('sami', hoursRows('friday 10:00-12:00')), memberSubject('rana', [])];
  const stored = { subjects: [clinic(), rana, lina(DAY)] };
  expect(dirtySubjectIndexes(stored, { subjects: [clinic(), lina(DAY), sami] })).toEqual([]);
  // The index returned is the one in the edited list.
  expect(dirtySubjectIndexes(stored, { subjects: [clinic(), lina(), sami] })).toEqual([1]);
});

it('finds members whose own hours would be stored as none', () => {
  const own = { ...lina(), followsClinic: false };
  // Index 0 is the clinic, 1 follows it and 3 has a period; 4 has periods only on closed days.
  expect(emptyCustomMemberIndexes({ subjects: [clinic(), lina(), own, lina(DAY), closed(lina(DAY))] })).toEqual([2, 4]);
});

// The first has three periods on two days, hence a split shift. In the second, 09:00-12:00 and
// 12:00-15:00 merge, which leaves two periods on two days.
it.each([
  [clinic(DAY, 'monday 09:00-12:00', 'monday 13:00-15:00'), 'organization', 2, true],
  [clinic('sunday 09:00-12:00', 'sunday 12:00-15:00', 'monday 09:00-12:00'), 'organization', 2, false],
  [{ ...lina(DAY), followsClinic: true }, 'member', 0, false],
])('reports of saved hours only what analytics may know', (subject, scope, openDays, hasSplitShift) => {
  const properties = harmlessProperties('schedule:saved', scheduleSavedProperties(subject));
  expect(properties).toEqual({ scope, openDays, hasSplitShift });
});
