/*
 * Checks how filters become the keys of pills and menu entries, and how a press turns into new
 * filters. Both controls are tried with tables of a key, the filters before and the filters after.
 * In both, taking away the last filter gives `{ clear: true }`, and one period replaces another.
 */
import { expect, it } from 'vitest';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { applyMenuKey, asksForAgeRange, menuKeysOf, pillKeysOf, pressPills } from './filterKeys';

/** A press on one pill, as the row of pills reports it. */
const press = (filters: PatientFilters, key: string) => {
  const shown = pillKeysOf(filters);
  // A selected pill is taken out and any other is added, with no regard for groups. It is up to
  // `pressPills` to work out that one gender or period replaces another.
  return shown.includes(key) ? shown.filter((other) => other !== key) : [...shown, key];
};
/**
 * Shared by the cases with a range of ages, where its numbers play no part.
 */
const RANGE = { min: 20, max: 30 };

// Genders differ from the menu here: with `m` selected, pressing `f` leaves `f` alone, whereas the
// menu keeps both. Age bands add up and leave a custom range in place, while `age.any` removes
// bands, range and unset ages together.
it.each<[string, PatientFilters, PatientFilters]>([
  ['clear', { overdue: true, archived: true, assignedToMemberIds: ['rana'] }, { clear: true }],
  ['clear', { clear: true }, { clear: true }],
  ['overdue', { clear: true }, { overdue: true }],
  ['overdue', { overdue: true, labelIds: ['vip'] }, { labelIds: ['vip'] }],
  ['thisWeek', { today: true, overdue: true }, { thisWeek: true, overdue: true }],
  ['today', { today: true }, { clear: true }],
  ['status.archived', { hasBalance: true }, { hasBalance: true, archived: true }],
  ['status.active', { archived: true }, { clear: true }],
  ['gender.f', { gender: ['m'] }, { gender: ['f'] }],
  ['gender.all', { gender: ['m', 'f'] }, { clear: true }],
  ['gender.all', { gender: ['m'] }, { clear: true }],
  ['age.seniors', { ageBands: ['children'], ageRange: RANGE }, { ageBands: ['children', 'seniors'], ageRange: RANGE }],
  ['age.any', { ageBands: ['teens'], unsetDob: true, ageRange: RANGE, today: true }, { today: true }],
  ['samer', { assignedToMemberIds: ['rana'] }, { assignedToMemberIds: ['rana', 'samer'] }],
  ['rana', { assignedToMemberIds: ['rana'], gender: ['f'] }, { gender: ['f'] }],
])('the pill "%s" turns %j into %j', (key, before, after) => {
  // `pressPills` is called twice over: first with what was drawn and what is now selected, then
  // its result with the filters to change.
  expect(pressPills(before, press(before, key))(before)).toEqual(after);
});

it('keeps both of two presses that come before the pills are drawn again', () => {
  const drawn: PatientFilters = { clear: true };
  const first = pressPills(drawn, press(drawn, 'overdue'));
  // Made from `drawn` too, so this selection doesn't contain `overdue`. That must not count as
  // taking it away: just the difference from what was drawn is applied.
  const second = pressPills(drawn, press(drawn, 'rana'));
  expect(second(first(drawn))).toEqual({ overdue: true, assignedToMemberIds: ['rana'] });
});

it('asks for a range of ages only where its own pill was pressed', () => {
  const filters: PatientFilters = { ageRange: RANGE };
  // Three cases: the pill is newly selected; it was selected and the press takes it out, which
  // still asks, so that a range can be edited; it stays selected while another pill is pressed,
  // which must not ask.
  expect(asksForAgeRange({ clear: true }, press({ clear: true }, 'age.custom'))).toBe(true);
  expect(asksForAgeRange(filters, press(filters, 'age.custom'))).toBe(true);
  expect(asksForAgeRange(filters, press(filters, 'overdue'))).toBe(false);
});

// A tick adds a gender and a second one removes it. The last row shows that an unknown key changes
// nothing.
it.each<[string, PatientFilters, PatientFilters]>([
  ['clear', { gender: ['f'], today: true }, { clear: true }],
  ['archived', { clear: true }, { archived: true }],
  ['today', { today: true }, { clear: true }],
  ['nextWeek', { today: true }, { nextWeek: true }],
  ['gender.f', { gender: ['m'] }, { gender: ['m', 'f'] }],
  ['gender.all', { gender: ['m', 'f'], today: true }, { today: true }],
  ['age.any', { ageBands: ['teens'], unsetDob: true, ageRange: RANGE }, { clear: true }],
  ['age.unset', { ageBands: ['teens'] }, { ageBands: ['teens'], unsetDob: true }],
  ['age.teens', { ageBands: ['teens'] }, { clear: true }],
  ['member.rana', { clear: true }, { assignedToMemberIds: ['rana'] }],
  ['nothing', { today: true }, { today: true }],
])('the menu entry "%s" turns %j into %j', (key, before, after) => {
  expect(applyMenuKey(before, key)).toEqual(after);
});

it('ticks what is chosen in the menu, and "all" where nothing is', () => {
  // Gender and age each have an entry for no filter, so these are ticked along with `clear`.
  // Below, a chosen gender and the unset age take their places. The order of the keys is checked
  // as well.
  expect(menuKeysOf({ clear: true })).toEqual(['clear', 'gender.all', 'age.any']);
  expect(menuKeysOf({ overdue: true, gender: ['m', 'f'], unsetDob: true, assignedToMemberIds: ['rana'] })).toEqual([
    'overdue',
    'gender.m',
    'gender.f',
    'age.unset',
    'member.rana',
  ]);
});
