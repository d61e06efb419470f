/*
 * Runs the calendar's appointment export against a test database and checks two things together:
 * the cells of the file, and the lines that describe the filters. Both come from the same chosen
 * filters, so a description that disagrees with the rows fails here. Each test starts with a fresh
 * clinic of four patients with one visit each.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import { createBuildAppointmentsQuery } from '#/records/appointments/createBuildAppointmentsQuery';
import { openTestDatabase } from '#test/openTestDatabase';
import { type AppointmentFilters, defaultFormValues } from '../filters/calendarFilters';
import { appointmentsExportConfig } from './appointmentsExportConfig';

/**
 * Months count from 0, so this is 22 December, from midnight to 23:59 local time.
 */
const DAY = [new Date(2026, 11, 22), new Date(2026, 11, 22, 23, 59)] as const;
/**
 * The default filters include both kinds of tasks, so these lines appear unless a test switches
 * them off.
 */
const TASKS = ['شامل المهام المكتملة', 'شامل المهام غير المكتملة'];

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  clinic = await openTestDatabase();
  const here = { organization_id: 'clinic' };
  const patients = ['ليان', 'سامر', 'هدى', 'كريم'];
  // The years run from 2029 for the first patient down to 2026 for the last, so that sorting by
  // updated_at has one definite result.
  await clinic.insert(
    'patient_profiles',
    ...patients.map((first_name, index) => ({ ...here, id: first_name, first_name, updated_at: `202${9 - index}` })),
  );
  // Only this member and the chair below get a record. The visits also refer to "omar" and "door",
  // which have none, to cover filters whose names can't be found.
  await clinic.insert('user_organization_associations', { ...here, id: 'rana', user_id: 'user' });
  await clinic.insert('user_profiles', { id: 'rana', user_id: 'user', first_name: 'رنا' });
  await clinic.insert('chairs', { ...here, id: 'window', name: 'كرسي النافذة' });
  await clinic.insert('treatment_types', { id: 'crown', name: 'تاج' }, { id: 'filling', name: 'حشوة' });
  await clinic.insert(
    'treatments',
    { id: 'crown', treatment_type_id: 'crown' },
    { id: 'filling', treatment_type_id: 'filling' },
  );
  const [starts_at, ends_at] = [new Date(2026, 11, 22, 9), new Date(2026, 11, 22, 10)].map((time) =>
    time.toISOString(),
  );
  // The values are spread so that each filter separates the visits: one has neither treatment,
  // doctor nor chair and matches the "without" choices, another lacks just the treatment, and two
  // have no status of their own, which the export shows as scheduled.
  const visits = {
    ليان: { treatment_id: 'crown', assigned_organization_member_id: 'rana', assigned_chair_id: 'window' },
    سامر: { treatment_id: 'filling', assigned_organization_member_id: 'omar', assigned_chair_id: 'door' },
    هدى: { status: 'cancelled', canceled_at: starts_at },
    كريم: { status: 'completed', assigned_organization_member_id: 'omar', assigned_chair_id: 'door' },
  };
  await clinic.insert(
    'patient_appointments',
    ...Object.entries(visits).map(([id, values]) => ({ id, patient_profile_id: id, starts_at, ends_at, ...values })),
  );
});
afterEach(() => clinic.powersync.close());

/**
 * The query covers the one day in every case; lastDay changes just the description.
 */
const exported = async (filters: Partial<AppointmentFilters> = {}, lastDay = DAY[1]) => {
  const chosen = { ...defaultFormValues, ...filters };
  return buildExportPayload({
    config: appointmentsExportConfig('ar-SY-u-nu-latn'),
    rows: await createBuildAppointmentsQuery(...DAY, chosen, 'clinic')(clinic.db).execute(),
    filters: { ...chosen, days: { first: DAY[0], last: lastDay } },
    db: clinic.db,
    organizationId: 'clinic',
    organizationName: 'الياسمين',
    locale: 'ar',
  });
};

it('exports the columns of an appointment, and describes the filters', async () => {
  const { columns, rows, filterSummary } = await exported({ patientProfileIds: ['ليان'] });
  // Pairs each header with the raw value at the same index, so the check doesn't depend on the
  // order of the columns.
  const row = Object.fromEntries(columns.map(({ header }, index) => [header, rows[0]?.[index]?.raw]));
  expect(row).toEqual({
    '#': 1,
    المريض: 'ليان',
    'نوع المعالجة': 'تاج',
    'يبدأ في': new Date(2026, 11, 22, 9).toISOString(),
    'ينتهي في': new Date(2026, 11, 22, 10).toISOString(),
    ملاحظات: null,
    الحالة: 'مجدول',
  });
  expect(filterSummary).toEqual(['اليوم: 22 كانون الأول 2026', 'المريض: ليان', ...TASKS]);
  const week = await exported({}, new Date(2026, 11, 26));
  expect(week.filterSummary[0]).toBe('الأيام: من 22 كانون الأول 2026 إلى 26 كانون الأول 2026');
});

// An id without a patient, "gone", yields no row and no name, but still counts once more than
// three are chosen: four ids are described as four patients although three are exported. A null
// stands for visits without a service, doctor or chair.
it.each<[Partial<AppointmentFilters>, string[], string]>([
  [{}, [], 'سامر كريم ليان هدى'],
  [{ patientProfileIds: ['ليان', 'سامر', 'gone'] }, ['المرضى: ليان، سامر'], 'سامر ليان'],
  [{ patientProfileIds: ['gone'] }, [], ''],
  [{ patientProfileIds: ['ليان', 'سامر', 'هدى', 'gone'] }, ['المرضى: 4 مرضى محددون'], 'سامر ليان هدى'],
  [{ treatmentTypeIds: ['crown', null] }, ['الخدمة: تاج، بدون خدمة'], 'كريم ليان هدى'],
  [{ assignedOrganizationMemberIds: ['rana', null] }, ['الطبيب المعالج: رنا، بدون طبيب'], 'ليان هدى'],
  [{ assignedOrganizationMemberIds: ['omar'] }, ['الطبيب المعالج: '], 'سامر كريم'],
  [{ assignedChairIds: ['window', null] }, ['الكرسي: كرسي النافذة، بدون كرسي'], 'ليان هدى'],
  [{ statuses: ['scheduled', 'cancelled'] }, ['الحالة: مجدول، ملغى'], 'سامر ليان هدى'],
  [{ appointments: 'none' }, ['بلا مواعيد'], ''],
])('describes the filters %j in agreement with the exported rows', async (filters, lines, patients) => {
  const { rows, filterSummary } = await exported({ ...filters, showCompletedTasks: false, showIncompleteTasks: false });
  // Leaves out the line of the days, and strips the invisible direction marks that may surround
  // names, which would make equal-looking texts differ.
  expect(filterSummary.slice(1).map((line) => line.replace(/[\u2066-\u2069]/g, ''))).toEqual(lines);
  // Sorted, since this is about which patients are exported and not about their order. The patient
  // is the second cell, after the row number.
  expect(
    rows
      .map(([, patient]) => String(patient?.raw))
      .sort()
      .join(' '),
  ).toBe(patients);
});
