/*
 * Checks the pure parts of the calendar search, without a database or rendering: which filters
 * must change to show an item, which days an item covers, how results are grouped under headings,
 * and what screen readers are told. The cases are tables of partial rows, which `row` completes to
 * an appointment unless they name another type. The time zone is stubbed around each test, because
 * days are computed in local time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import { type AppointmentFilters, defaultFormValues } from '../filters/calendarFilters';
import type { CalendarScopes } from '../filters/calendarScopes';
import type { CalendarSearchRow } from './CalendarSearchRow';
import { filtersHidingSearchItem } from './filtersHidingSearchItem';
import { searchListItems } from './searchListItems';
import { blockedSearchRowModel, eventSearchRowModel, taskSearchRowModel } from './searchRowModels';
import { searchRowWhen } from './searchRowWhen';

/**
 * The cast lets a case name only the columns that matter to it; any other column is undefined
 * rather than null. `values` is spread last, so that a case can replace the type and the key.
 */
const row = (values: Partial<CalendarSearchRow>) =>
  ({ item_type: 'appointment', key: 'one', ...values }) as CalendarSearchRow;

/**
 * Scopes that hide nothing by themselves. A case overrides one whole scope at a time, since the
 * merge in the test is shallow.
 */
const SHOWN: CalendarScopes = {
  taskScope: { hidden: false, ids: [], includeUnassigned: false },
  blockedScope: { hidden: false, memberIds: null, includeOrgWide: true },
  calendarScope: { viewerUserId: 'rana', own: null, members: null },
};
/**
 * The patch expected when a task is hidden because of whose it is. All four choices are reset
 * together, even where a case has set just one of them, such as `taskMine`.
 */
const EVERYBODYS = { taskMine: false, taskUnassigned: false, taskRoles: null, taskMembers: null };
const task = { item_type: 'task' } as const;
const blocked = { item_type: 'blocked' } as const;
const event = { item_type: 'event' } as const;
const ofOmar = { assigned_organization_member_id: 'omar' };
const cancelled = { status: 'cancelled', canceled_at: '2027-03-01' };

// Each case gives a name, the row, the filters that differ from the defaults, the scopes that
// differ from `SHOWN`, and the expected patch. Null means that nothing hides the item. Otherwise
// the patch must hold exactly the filters to change: a cancelled appointment needs
// `includeCanceled` alone, but once statuses have been chosen, all statuses are selected instead.
// Filters and scopes are given separately, so a case about tasks, closures or calendars has to set
// the scope that its filters would lead to.
it.each<[string, Partial<CalendarSearchRow>, Partial<AppointmentFilters>, Partial<CalendarScopes>, object | null]>([
  ['an appointment with nothing chosen', ofOmar, {}, {}, null],
  ['a cancelled appointment', cancelled, { includeCanceled: false }, {}, { includeCanceled: true }],
  [
    'a cancelled appointment while other statuses are chosen',
    cancelled,
    { includeCanceled: false, statuses: ['scheduled'] },
    {},
    { statuses: [...APPOINTMENT_STATUSES] },
  ],
  ['an appointment without a status', {}, { statuses: ['scheduled'] }, {}, null],
  ['an appointment without a treatment', {}, { treatmentTypeIds: ['crown'] }, {}, { treatmentTypeIds: null }],
  [
    'an appointment without a treatment, which is chosen',
    { treatment_id: null },
    { treatmentTypeIds: ['crown', null] },
    {},
    null,
  ],
  [
    'an appointment that all other filters hide',
    { ...ofOmar, patient_profile_id: 'samer', assigned_chair_id: 'A' },
    {
      appointments: 'none',
      patientProfileIds: ['huda'],
      assignedOrganizationMemberIds: [null],
      assignedChairIds: ['B'],
    },
    {},
    { appointments: 'all', patientProfileIds: null, assignedOrganizationMemberIds: null, assignedChairIds: null },
  ],
  [
    'a done task',
    { ...task, completed_at: '2027-03-01' },
    { tasks: 'none', showCompletedTasks: false },
    { taskScope: { ...SHOWN.taskScope, hidden: true } },
    { tasks: 'all', showCompletedTasks: true },
  ],
  [
    "a colleague's task",
    { ...task, ...ofOmar },
    { taskMine: true },
    { taskScope: { hidden: false, ids: ['rana'], includeUnassigned: false } },
    EVERYBODYS,
  ],
  [
    "nobody's task",
    { ...task, assigned_organization_member_id: null },
    { taskUnassigned: true },
    { taskScope: { hidden: false, ids: [], includeUnassigned: true } },
    null,
  ],
  [
    'a task, where nobody has the chosen role',
    { ...task, ...ofOmar },
    { taskRoles: ['assistant'] },
    { taskScope: { hidden: true, ids: [], includeUnassigned: false } },
    { tasks: 'all', ...EVERYBODYS },
  ],
  [
    'a closure among the times of members',
    blocked,
    {},
    { blockedScope: { hidden: false, memberIds: ['omar'], includeOrgWide: false } },
    { blockedPeriods: [] },
  ],
  [
    'the leave of a chosen member',
    { ...blocked, ...ofOmar },
    {},
    { blockedScope: { hidden: false, memberIds: ['omar'], includeOrgWide: false } },
    null,
  ],
  [
    "the viewer's event",
    { ...event, member_user_id: 'rana', calendar_id: 'work' },
    {},
    { calendarScope: { viewerUserId: 'rana', own: ['home'], members: null } },
    { ownCalendars: [] },
  ],
  [
    "a colleague's event",
    { ...event, member_user_id: 'omar', calendar_id: 'work' },
    {},
    { calendarScope: { viewerUserId: 'rana', own: ['home'], members: ['lina'] } },
    { memberCalendars: [] },
  ],
])('finds the filters that hide %s', (_, values, filters, scopes, expected) => {
  // Spreading the case last keeps each default that it does not mention, so the patch can be
  // traced to the case alone.
  const patch = filtersHidingSearchItem({ ...defaultFormValues, ...filters }, row(values), { ...SHOWN, ...scopes });
  expect(patch).toEqual(expected);
});

// `startOfDay` and `getDate` follow the local time zone. Without a fixed one, the expected days
// would depend on the machine that runs the tests.
beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Damascus');
});
afterEach(() => {
  vi.unstubAllEnvs();
});

/**
 * Takes a day and time of March 2027 at UTC+3 and returns the same moment in UTC: "10T22:00"
 * becomes 19:00 UTC on the 10th.
 */
const at = (text: string) => new Date(`2027-03-${text}+03:00`).toISOString();
// The expected text is the first and the last day of the month covered. An appointment that ends
// at 00:00 on the 11th stays on the 10th, because one millisecond is taken off its end; its
// `is_all_day` is ignored. For all-day items `end_date` is exclusive, so an end on the 11th also
// gives the 10th. The task starts on the 9th by its moment but on the 10th by its date: the date
// decides, and the last day is raised to match it.
it.each<[string, Partial<CalendarSearchRow>, string]>([
  ['an appointment until midnight', { starts_at: at('10T22:00'), ends_at: at('11T00:00'), is_all_day: 1 }, '10 10'],
  ['leave over night', { ...blocked, starts_at: at('10T22:00'), ends_at: at('11T06:00') }, '10 11'],
  ['a day off', { ...blocked, is_all_day: 1, start_date: '2027-03-10', end_date: '2027-03-11' }, '10 10'],
  [
    'a day off from a western time zone',
    { ...blocked, is_all_day: 1, starts_at: at('11T07:00'), start_date: '2027-03-10' },
    '10 11',
  ],
  ['a task for a day', { ...task, is_all_day: 1, starts_at: at('09T23:00'), start_date: '2027-03-10' }, '10 10'],
])('computes the days of %s', (_, values, expected) => {
  // The nulls stand for empty columns and come first, so that a case can fill them in.
  const { firstDay, lastDay } = searchRowWhen(row({ end_date: null, ends_at: null, start_date: null, ...values }));
  expect(`${firstDay.getDate()} ${lastDay.getDate()}`).toBe(expected);
});

// The expected text lists headings and row keys in the order shown. Named results get their own
// heading only if the first row is not one of them; when all four are, they are split by date like
// any others.
it.each([
  [
    'found by a patient, and by a doctor of the same name',
    [{}, {}, { is_of_named: 1 }, { is_of_named: 1 }],
    'القادمة a السابقة b من جدول الطبيب أو الكرسي c d',
  ],
  ['found by a doctor only', Array(4).fill({ is_of_named: 1 }), 'القادمة a c السابقة b d'],
  [
    'of the patient who was typed, and of others with similar names',
    [{}, {}, { is_similar: 1 }, { is_similar: 1 }],
    'القادمة a السابقة b لمرضى آخرين c d',
  ],
])('groups appointments %s', (_, found, expected) => {
  // Even rows fall on the 20th and odd ones on the 2nd, either side of the 10th used as now. Hence
  // "a" and "c" are upcoming, "b" and "d" past, unless a flag on the row moves them to a later
  // group.
  const rows = found.map((values: Partial<CalendarSearchRow>, index: number) =>
    row({ key: 'abcd'[index], ...values, starts_at: at(index % 2 === 0 ? '20T09:00' : '02T09:00') }),
  );
  const items = searchListItems(rows, new Date(at('10T12:00')));
  expect(items.map((item) => (item.kind === 'header' ? item.label : item.key)).join(' ')).toBe(expected);
});

it('builds the accessible names of results', () => {
  const when = { dateText: 'الأربعاء', timeText: 'كامل اليوم' };
  const omar = { ...ofOmar, member_first_name: 'عمر' };
  // Covers the edges of the labels: a title with spaces around it, leave of a member against a
  // closure of the whole clinic, and a blank title, which falls back to the general name for
  // external events.
  const said = [
    taskSearchRowModel(row({ ...task, ...omar, title: ' جرد ', completed_at: '2027-03-01' }), when),
    blockedSearchRowModel(row({ ...blocked, ...omar, notes: 'سفر' }), when),
    blockedSearchRowModel(row({ ...blocked, notes: 'عيد' }), when),
    eventSearchRowModel(row({ ...event, title: ' ' }), when),
  ];
  expect(said.map(({ accessibilityLabel }) => accessibilityLabel)).toEqual([
    'مهمة جرد، الأربعاء، كامل اليوم، عمر، مكتملة',
    'فترة بلا مواعيد عمر، الأربعاء، كامل اليوم، سفر',
    'العيادة مغلقة، الأربعاء، كامل اليوم، عيد',
    'حدث حدث خارجي، الأربعاء، كامل اليوم',
  ]);
});
