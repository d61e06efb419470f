/*
 * Runs the calendar's query, and for appointments also that of the export, against a test database
 * and compares the ids that come back. Each test begins with a new database in which two
 * organizations, `here` and `elsewhere`, have members and patients, so that a row can belong to
 * either. The cases start from `EVERYTHING`, which hides nothing, and narrow one part of it at a
 * time. Items at the edges of a fixed week show whether moments or dates count.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createBuildAppointmentsQuery } from '#/records/appointments/createBuildAppointmentsQuery';
import { openTestDatabase } from '#test/openTestDatabase';
import { type AppointmentFilters, defaultFormValues } from '../filters/calendarFilters';
import type { CalendarItemsFilter } from '../filters/calendarScopes';
import { createBuildCalendarItemsQuery } from './createBuildCalendarItemsQuery';

type Clinic = Awaited<ReturnType<typeof openTestDatabase>>;
let clinic: Clinic;

/** A moment in March 2027. The tested week goes from the 6th to the 12th. */
const at = (day: number, time: string) => new Date(`2027-03-${String(day).padStart(2, '0')}T${time}`).toISOString();
/**
 * A function, because dates made while the module loads would be read before `beforeEach` has set
 * the zone. The end is the last millisecond of the 12th, so an item that begins at the next
 * midnight lies outside.
 */
const week = () => [new Date('2027-03-06T00:00'), new Date('2027-03-12T23:59:59.999')] as const;

/**
 * Each scope writes "no restriction" in its own way. For tasks it is an empty `ids` together with
 * `includeUnassigned: false`; for blocked times and calendars it is null, and an empty list there
 * means nobody.
 */
const EVERYTHING: CalendarItemsFilter = {
  organizationId: 'here',
  filters: defaultFormValues,
  taskScope: { hidden: false, ids: [], includeUnassigned: false },
  blockedScope: { hidden: false, memberIds: null, includeOrgWide: true },
  calendarScope: { viewerUserId: 'rana', own: null, members: null },
};

/**
 * Sorts the ids, so a case checks which items are listed, not their order, and has to name them
 * alphabetically. `filter` replaces whole entries of `EVERYTHING`: a scope given here must be
 * complete.
 */
const listed = async (filter: Partial<CalendarItemsFilter> = {}) => {
  const rows = await createBuildCalendarItemsQuery(...week(), { ...EVERYTHING, ...filter })(clinic.db).execute();
  return rows
    .map(({ item_id }) => item_id)
    .sort()
    .join(' ');
};

/**
 * By default a visit lies within the week, belongs to a patient from here, and has no member,
 * chair, treatment or status.
 */
const visit = (id: string, values: object = {}) => ({
  id,
  patient_profile_id: 'samer',
  starts_at: at(8, '09:00'),
  ends_at: at(8, '10:00'),
  ...values,
});

beforeEach(async () => {
  vi.stubEnv('TZ', 'Asia/Damascus');
  clinic = await openTestDatabase();
  await clinic.insert(
    'user_organization_associations',
    { id: 'm-rana', user_id: 'rana', organization_id: 'here' },
    { id: 'm-omar', user_id: 'omar', organization_id: 'here' },
    { id: 'm-elsewhere', user_id: 'lina', organization_id: 'elsewhere' },
  );
  await clinic.insert(
    'patient_profiles',
    { id: 'samer', first_name: 'سامر', organization_id: 'here' },
    { id: 'huda', first_name: 'هدى', organization_id: 'here' },
    { id: 'stranger', first_name: 'غريب', organization_id: 'elsewhere' },
  );
});
afterEach(async () => {
  await clinic.powersync.close();
  vi.unstubAllEnvs();
});

it('lists the appointments of the clinic that reach into the days', async () => {
  // Touching the week is enough: `first` ends half an hour into it, and `last` begins half an hour
  // before it is over. The patient's organization decides, so `elsewhere` is left out despite its
  // member from here. No profile `unseen` exists, and then the assigned member's organization
  // decides instead. `nobody` has neither a patient nor a member to tie it to the clinic.
  await clinic.insert(
    'patient_appointments',
    visit('first', { starts_at: at(5, '23:30'), ends_at: at(6, '00:30') }),
    visit('last', { starts_at: at(12, '23:30'), ends_at: at(13, '00:30') }),
    visit('before', { starts_at: at(5, '22:00'), ends_at: at(5, '23:00') }),
    visit('after', { starts_at: at(13, '00:00'), ends_at: at(13, '01:00') }),
    visit('elsewhere', { patient_profile_id: 'stranger', assigned_organization_member_id: 'm-rana' }),
    visit('unseen-patient', { patient_profile_id: 'unseen', assigned_organization_member_id: 'm-rana' }),
    visit('unseen-elsewhere', { patient_profile_id: 'unseen', assigned_organization_member_id: 'm-elsewhere' }),
    visit('nobody', { patient_profile_id: null }),
  );
  expect(await listed()).toBe('first last unseen-patient');
});

/**
 * Apart from `rana` and `off` the visits have no status and count as scheduled. `crown` begins an
 * hour before the others, which matters for the order of the export.
 */
const insertVisits = () =>
  clinic.insert(
    'patient_appointments',
    visit('plain'),
    visit('rana', { assigned_organization_member_id: 'm-rana', assigned_chair_id: 'b', status: 'checked_in' }),
    visit('omar', { assigned_organization_member_id: 'm-omar', assigned_chair_id: 'a', treatment_id: 'filling' }),
    visit('crown', { patient_profile_id: 'huda', treatment_id: 'crown', starts_at: at(8, '08:00') }),
    visit('off', { status: 'cancelled', canceled_at: at(7, '12:00') }),
  );

// An empty list of patients or chairs restricts nothing, while an empty list of statuses shows
// nothing. Naming the status `cancelled` brings `off` back even with `includeCanceled: false`, and
// `rana` drops out there because it is checked in. Different filters have to hold together: `omar`
// has chair `a` but not the member `m-rana`, so the last case is empty.
it.each<[Partial<AppointmentFilters>, string]>([
  [{}, 'crown off omar plain rana'],
  [{ appointments: 'none', statuses: ['scheduled'] }, ''],
  [{ includeCanceled: false }, 'crown omar plain rana'],
  [{ includeCanceled: false, statuses: ['cancelled', 'scheduled'] }, 'crown off omar plain'],
  [{ statuses: [] }, ''],
  [{ patientProfileIds: ['huda'] }, 'crown'],
  [{ patientProfileIds: [], assignedChairIds: [] }, 'crown off omar plain rana'],
  [{ treatmentTypeIds: ['crowns'] }, 'crown'],
  [{ treatmentTypeIds: ['crowns', null] }, 'crown off plain rana'],
  [{ assignedOrganizationMemberIds: [null] }, 'crown off plain'],
  [{ assignedOrganizationMemberIds: ['m-rana', null] }, 'crown off plain rana'],
  [{ assignedChairIds: ['a'], assignedOrganizationMemberIds: ['m-rana'] }, ''],
])('filters appointments by %o, in the calendar and in the export', async (narrowed, expected) => {
  // Only `crown` and `filling` get a type. The other visits have no treatment, and a null among
  // the chosen types finds exactly those: `['crowns', null]` lists everything but `omar`.
  await clinic.insert(
    'treatments',
    { id: 'crown', treatment_type_id: 'crowns' },
    { id: 'filling', treatment_type_id: 'fillings' },
  );
  await insertVisits();
  const filters = { ...defaultFormValues, ...narrowed };
  expect(await listed({ filters })).toBe(expected);
  // The export has to contain the same appointments as the calendar, so both are held to one
  // expectation.
  const exported = await createBuildAppointmentsQuery(...week(), filters, 'here')(clinic.db).execute();
  expect(
    exported
      .map(({ id }) => id)
      .sort()
      .join(' '),
  ).toBe(expected);
});

it('exports appointments by time, with their patients and services', async () => {
  await clinic.insert('treatments', { id: 'crown', treatment_type_id: 'crowns' });
  await clinic.insert('treatment_types', { id: 'crowns', name: 'تاج' });
  await insertVisits();
  const rows = await createBuildAppointmentsQuery(...week(), defaultFormValues, 'here')(clinic.db).execute();
  // Not sorted here, so this is the query's own order: `crown` at 8:00, then the four visits of
  // 9:00 by id.
  expect(rows.map(({ id }) => id).join(' ')).toBe('crown off omar plain rana');
  expect(rows[0]).toMatchObject({ first_name: 'هدى', treatment_type_name: 'تاج', ends_at: at(8, '10:00') });
});

it.each<[string, Partial<CalendarItemsFilter>, string]>([
  ['all', {}, 'task-done task-nobody task-omar task-today'],
  ['none', { taskScope: { hidden: true, ids: [], includeUnassigned: false } }, ''],
  ['one member', { taskScope: { hidden: false, ids: ['m-omar'], includeUnassigned: false } }, 'task-omar'],
  ['nobody', { taskScope: { hidden: false, ids: [], includeUnassigned: true } }, 'task-nobody'],
  [
    'a member and nobody',
    { taskScope: { hidden: false, ids: ['m-omar'], includeUnassigned: true } },
    'task-nobody task-omar',
  ],
  ['open ones', { filters: { ...defaultFormValues, showCompletedTasks: false } }, 'task-nobody task-omar task-today'],
  ['done ones', { filters: { ...defaultFormValues, showIncompleteTasks: false } }, 'task-done'],
])('shows tasks: %s', async (_, filter, expected) => {
  const task = (id: string, due_at: string, values: object) => ({ id, organization_id: 'here', due_at, ...values });
  const ofRana = { assigned_organization_member_id: 'm-rana' };
  // `nobody` is due in the last minute of the week and `later` at the midnight after it. For an
  // all-day task the date counts: the moment of `yesterday` falls on the 6th, within the week, but
  // its `due_date` is the 5th, so no case lists it.
  await clinic.insert(
    'todos',
    task('omar', at(9, '14:00'), { assigned_organization_member_id: 'm-omar' }),
    task('nobody', at(12, '23:59'), {}),
    task('done', at(7, '10:00'), { ...ofRana, completed_at: at(7, '11:00') }),
    // Due on the first day, as somebody far in the west entered it; and on the day before, as somebody in the east did.
    task('today', '2027-03-06T08:00:00.000Z', { ...ofRana, due_is_all_day: 1, due_date: '2027-03-06' }),
    task('yesterday', at(6, '04:00'), { ...ofRana, due_is_all_day: 1, due_date: '2027-03-05' }),
    task('later', at(13, '00:00'), ofRana),
    task('elsewhere', at(9, '14:00'), { organization_id: 'elsewhere' }),
  );
  expect(await listed(filter)).toBe(expected);
});

// `memberIds` covers only times that belong to a member. A closure such as `closed` has none and
// depends on `includeOrgWide` alone, which is why an empty list lists nothing only when that is
// off too.
it.each<[string, Partial<CalendarItemsFilter['blockedScope']>, string]>([
  ['all', {}, 'blocked-closed blocked-last blocked-long blocked-sabbatical'],
  ['none', { hidden: true }, ''],
  ['of a member', { memberIds: ['m-omar'], includeOrgWide: false }, 'blocked-long'],
  ['of a member and the clinic', { memberIds: ['m-omar'] }, 'blocked-closed blocked-long'],
  ['of everybody', { includeOrgWide: false }, 'blocked-last blocked-long blocked-sabbatical'],
  ['of nobody who is there', { memberIds: [], includeOrgWide: false }, ''],
])('shows blocked times: %s', async (_, scope, expected) => {
  // Without `days` both dates stay undefined, and the moments decide. With them the dates decide,
  // the second being the day after the last.
  const blocked = (id: string, member_id: string | null, starts_at: string, ends_at: string, days?: string[]) => ({
    id,
    member_id,
    organization_id: 'here',
    starts_at,
    ends_at,
    start_date: days?.[0],
    end_date: days?.[1],
  });
  // `long` began over a year earlier and ends months later, so the search can't be limited to
  // recent starts. `sabbatical` has its last day on the 6th and is listed. `over` ended with the
  // 5th, though its moment reaches into the 6th, and `next` begins on the 13th, though its moment
  // falls on the 12th.
  await clinic.insert(
    'member_blocked_times',
    blocked('long', 'm-omar', '2026-01-01T08:00:00.000Z', '2027-09-01T08:00:00.000Z'),
    blocked('sabbatical', 'm-rana', at(1, '00:00'), at(7, '00:00'), ['2027-03-01', '2027-03-07']),
    blocked('closed', null, at(10, '09:00'), at(10, '12:00')),
    // Entered far in the east and in the west: their moments fall on other days here.
    blocked('last', 'm-rana', at(11, '14:00'), at(12, '14:00'), ['2027-03-12', '2027-03-13']),
    blocked('over', 'm-rana', at(5, '10:00'), at(6, '10:00'), ['2027-03-05', '2027-03-06']),
    blocked('next', 'm-rana', at(12, '14:00'), at(13, '14:00'), ['2027-03-13', '2027-03-14']),
  );
  expect(await listed({ blockedScope: { ...EVERYTHING.blockedScope, ...scope } })).toBe(expected);
});

// The two lists hold different ids: `own` names calendars, such as `work`, and `members` names
// users, such as `omar`. Choosing `work` therefore leaves out `fair`, which is in the viewer's
// other calendar.
it.each<[string, Partial<CalendarItemsFilter['calendarScope']>, string]>([
  ['all', {}, 'remote-fair remote-mine remote-omars'],
  ['none', { own: [], members: [] }, ''],
  ["one of the viewer's", { own: ['work'], members: [] }, 'remote-mine'],
  ['those of a colleague', { own: [], members: ['omar'] }, 'remote-omars'],
])('shows events of external calendars: %s', async (_, scope, expected) => {
  const event = (id: string, user_id: string, user_external_calendar_id: string, values: object = {}) => ({
    id,
    user_id,
    user_external_calendar_id,
    starts_at: at(8, '09:00'),
    ends_at: at(8, '10:00'),
    ...values,
  });
  // `fair` began two weeks before, and its last day is the 6th, the first of the week. `off` is
  // cancelled and missing even from the unrestricted case. So is `linas`, because its owner is a
  // member of the other organization only: null for `members` means the colleagues here, not every
  // user.
  await clinic.insert(
    'external_calendar_events',
    event('mine', 'rana', 'work'),
    event('fair', 'rana', 'home', {
      is_all_day: 1,
      start_date: '2027-02-20',
      end_date: '2027-03-07',
      starts_at: '2027-02-20T00:00:00.000Z',
    }),
    event('off', 'rana', 'work', { status: 'cancelled' }),
    event('omars', 'omar', 'omars'),
    event('linas', 'lina', 'linas'),
  );
  expect(await listed({ calendarScope: { ...EVERYTHING.calendarScope, ...scope } })).toBe(expected);
});
