/*
 * Checks the quick filters in both directions: which pills are chosen for given filters, and which
 * change a press on a pill makes. The second part derives the chosen pills with selectedValuesOf,
 * toggles the pressed ones and hands both lists to applyQuickFilterSelection, so it also relies on
 * the first. The result is a patch of either the filters or the calendars' visibility, or null if
 * nothing changes.
 */
import { expect, it } from 'vitest';
import { applyQuickFilterSelection } from './applyQuickFilterSelection';
import { type AppointmentFilters, clearedFilters, defaultFormValues as NONE } from './calendarFilters';
import { defaultCalendarVisibility } from './calendarScopes';
import { type MemberCalendars, selectedValuesOf } from './quickFilterValues';

/**
 * Layla has no role here, so hiding her leaves all doctors shown, and the doctors' role pill can
 * be chosen while not everyone is.
 */
const memberCalendars: MemberCalendars = {
  userIds: ['rana', 'samer', 'layla'],
  byRole: new Map([['doctor', ['rana', 'samer']]]),
};
const hiding = (...hiddenRemoteCalendarUserIds: string[]) => ({
  ...defaultCalendarVisibility,
  hiddenRemoteCalendarUserIds,
});
const chosen = (filters: Partial<AppointmentFilters>, hidden: string[] = []) =>
  selectedValuesOf({ ...NONE, ...filters }, hiding(...hidden), memberCalendars);

const shown = (...names: string[]) => names.map((name) => `calmember.${name}`);
/**
 * The order counts, since toEqual compares lists item by item. It follows the axes as
 * selectedValuesOf joins them.
 */
const ALL = ['doctor.all', 'chair.all', 'status.all', 'taskc.all', 'tscope.all', 'blocked.all'];
/**
 * No `role.doctor` here: once everyone is shown, the key for showing all takes the place of the
 * roles.
 */
const ALL_SHOWN = shown('rana', 'samer', 'layla', '__show_all__');

// The viewer's own calendars don't keep `reset` from being chosen, but a patient does, though no
// pill shows the patient. In the last row the hidden appointments take precedence over the doctor
// `m`, whose pill isn't chosen.
it.each<[Partial<AppointmentFilters>, string[], string[]]>([
  [{}, [], ['reset', ...ALL, ...ALL_SHOWN]],
  [{ ownCalendars: ['none'] }, [], ['reset', ...ALL, ...ALL_SHOWN]],
  [{ patientProfileIds: ['p'] }, [], [...ALL, ...ALL_SHOWN]],
  [
    {
      assignedOrganizationMemberIds: [null, 'm'],
      assignedChairIds: ['c'],
      statuses: ['completed'],
      showCompletedTasks: false,
      taskMine: true,
      blockedPeriods: ['role.doctor', 'member.m'],
    },
    ['layla'],
    [
      ...['doctor.__null__', 'doctor.m', 'chair.c', 'status.completed', 'taskc.incomplete', 'tscope.mine'],
      ...['blocked.role.doctor', 'blocked.member.m', ...shown('rana', 'samer', 'role.doctor')],
    ],
  ],
  [
    { appointments: 'none', tasks: 'none', assignedOrganizationMemberIds: ['m'] },
    ['rana', 'samer', 'layla'],
    ['doctor.none', 'chair.all', 'status.all', 'taskc.none', 'tscope.all', 'blocked.all', 'calmember.__hide_all__'],
  ],
])('with the filters %j, and the calendars of %j hidden, chooses the pills %j', (filters, hidden, values) => {
  expect(chosen(filters, hidden)).toEqual(values);
});

/** The change that pressing these pills makes. */
const press = (filters: Partial<AppointmentFilters>, hidden: string[], ...values: string[]) => {
  const previous = chosen(filters, hidden);
  const isChosen = (value: string) => previous.includes(value);
  // Chosen values are taken out, the others are added at the end. Pressing `doctor.m` at first
  // thus leaves `doctor.all` in the list as well, and the tested function has to work out from the
  // difference what was pressed.
  return applyQuickFilterSelection({
    filters: { ...NONE, ...filters },
    visibility: hiding(...hidden),
    previous,
    next: [...previous.filter((value) => !values.includes(value)), ...values.filter((value) => !isChosen(value))],
    memberCalendars,
  });
};

// Pressing a chosen pill again undoes it. Doctors and chairs add up in the order of pressing,
// while `scheduled` goes before `completed` although it was pressed later. A doctor pressed while
// appointments are hidden brings them back and replaces the earlier doctor `m` instead of joining
// it.
it.each<[string, Partial<AppointmentFilters>, Partial<AppointmentFilters> | null]>([
  ['reset', {}, null],
  ['reset', { tasks: 'none', ownCalendars: ['a'] }, clearedFilters],
  ['doctor.m', {}, { assignedOrganizationMemberIds: ['m'] }],
  ['doctor.__null__', { assignedOrganizationMemberIds: ['m'] }, { assignedOrganizationMemberIds: ['m', null] }],
  ['doctor.m', { assignedOrganizationMemberIds: ['m'] }, { assignedOrganizationMemberIds: null }],
  ['doctor.all', { assignedOrganizationMemberIds: ['m'] }, { assignedOrganizationMemberIds: null }],
  ['doctor.none', {}, { appointments: 'none' }],
  ['doctor.none', { appointments: 'none' }, { appointments: 'all' }],
  [
    'doctor.n',
    { appointments: 'none', assignedOrganizationMemberIds: ['m'] },
    { appointments: 'all', assignedOrganizationMemberIds: ['n'] },
  ],
  ['chair.c', { assignedChairIds: [null] }, { assignedChairIds: [null, 'c'] }],
  ['chair.all', { assignedChairIds: [null] }, { assignedChairIds: null }],
  ['status.completed', {}, { statuses: ['completed'] }],
  ['status.scheduled', { statuses: ['completed'] }, { statuses: ['scheduled', 'completed'] }],
  ['status.completed', { statuses: ['completed'] }, { statuses: NONE.statuses }],
  ['status.all', { statuses: ['completed'] }, { statuses: NONE.statuses }],
  ['taskc.completed', {}, { tasks: 'all', showCompletedTasks: true, showIncompleteTasks: false }],
  [
    'taskc.completed',
    { showIncompleteTasks: false },
    { tasks: 'all', showCompletedTasks: true, showIncompleteTasks: true },
  ],
  ['taskc.none', {}, { tasks: 'none' }],
  ['taskc.none', { tasks: 'none' }, { tasks: 'all' }],
  ['tscope.mine', {}, { taskMine: true, taskUnassigned: false, taskRoles: null, taskMembers: null }],
  [
    'tscope.role.doctor',
    { taskMine: true, taskMembers: ['m'] },
    { taskMine: false, taskUnassigned: false, taskRoles: ['doctor'], taskMembers: null },
  ],
  [
    'tscope.all',
    { taskMine: true, taskMembers: ['m'] },
    { taskMine: false, taskUnassigned: false, taskRoles: null, taskMembers: null },
  ],
  ['blocked.none', { blockedPeriods: ['member.m'] }, { blockedPeriods: ['none'] }],
  ['blocked.member.m', { blockedPeriods: ['none'] }, { blockedPeriods: ['member.m'] }],
  ['blocked.all', { blockedPeriods: ['none'] }, { blockedPeriods: [] }],
])('a press on %s with the filters %j sets %j', (value, filters, changed) => {
  // The whole patch is compared, so a press that also set a filter of another axis would fail.
  expect(press(filters, [], value)).toEqual(changed && { filters: changed });
});

// `gone` is hidden but not among the colleagues who share calendars; it has to stay hidden
// whatever is pressed. A role's pill counts as chosen only if all its members are shown and
// somebody else isn't. So `role.doctor` narrows the calendars to the doctors when everyone is
// shown, shows both when Rana is hidden, and hides both when only Layla is. A role without members
// changes nothing.
it.each<[string, string[], string[] | null]>([
  ['rana', [], ['rana']],
  ['rana', ['rana', 'gone'], ['gone']],
  ['__show_all__', ['rana', 'gone'], ['gone']],
  ['__show_all__', [], null],
  ['__hide_all__', ['layla', 'gone'], ['gone', 'rana', 'samer', 'layla']],
  ['__hide_all__', ['rana', 'samer', 'layla'], []],
  ['role.doctor', [], ['layla']],
  ['role.doctor', ['rana', 'layla'], ['layla']],
  ['role.doctor', ['layla'], ['layla', 'rana', 'samer']],
  ['role.admin', [], null],
])('a press on the calendars of "%s" with %j hidden leaves %j hidden', (key, hidden, expected) => {
  expect(press({}, hidden, `calmember.${key}`)).toEqual(expected && { visibility: hiding(...expected) });
});

// With both pills gone, no key is left on the chairs' axis, not even `chair.all`. That has to mean
// no filter. Without any press the two lists are equal, and the result is null.
it('clears a filter when all its pills are released at once', () => {
  const filters = { assignedChairIds: ['c', 'd'] };
  expect(press(filters, [], 'chair.c', 'chair.d')).toEqual({ filters: { assignedChairIds: null } });
  expect(press(filters, [])).toBeNull();
});
