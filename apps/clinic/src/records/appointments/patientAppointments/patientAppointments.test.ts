/*
 * Tests the list's path from the database to the screen and to the export. The query runs against
 * a real test database, filled so that careless joins would repeat an appointment. The grouping
 * into days is tested with bare rows in several time zones, and the export by calling its
 * accessors on a single row.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { getAppointmentStatusLabel } from '../appointmentStatus';
import { createBuildPatientAppointmentsQuery } from './createBuildPatientAppointmentsQuery';
import { keyOfEntry, type PatientAppointmentQueryRow, toPatientAppointmentEntries } from './patientAppointmentList';
import { patientAppointmentsExportConfig } from './patientAppointmentsExportConfig';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeEach(async () => {
  database = await openTestDatabase();
});
// The zone is restored first, so a failing close can't leave it set for the tests that follow.
afterEach(async () => {
  vi.unstubAllEnvs();
  await database.powersync.close();
});

/**
 * The casts let one helper fill any table, with rows that give only the columns a test cares
 * about.
 */
const insert = (table: string, ...rows: object[]) =>
  database.db
    .insertInto(table as 'treatments')
    .values(rows as never)
    .execute();
const read = (...given: Parameters<typeof createBuildPatientAppointmentsQuery>) =>
  createBuildPatientAppointmentsQuery(...given)(database.db).execute();

it('reads each appointment once, however many rows are joined to it, the latest first', async () => {
  await insert('patient_profiles', { id: 'rana', organization_id: 'noor', first_name: 'رنا', last_name: 'الحلبي' });
  // The appointment names the membership `omar-here`, which leads to the user `omar` and from
  // there to the profile. The profile has yet another id, so a lookup by the wrong column would
  // find no name.
  await insert('user_organization_associations', { id: 'omar-here', user_id: 'omar' });
  await insert('user_profiles', { id: 'omar-1', user_id: 'omar', first_name: 'عمر' });
  await insert('chairs', { id: 'window', hex_color: '#0891b2' });
  // Gets two translations in the same locale below. Joined plainly, they would double the
  // appointment.
  await insert('treatment_types', { id: 'crown', name: 'Crown' });
  await insert(
    'treatment_types_translations',
    ...['تاج', 'تتويج'].map((name) => ({ id: name, treatment_type_id: 'crown', locale: 'ar_SY', name })),
  );
  // Two devices have named the service, and the server hasn't merged their rows yet.
  await insert(
    'treatment_type_organization_customizations',
    { id: 'name-1', treatment_type_id: 'crown', organization_id: 'noor', name: 'تلبيسة', created_at: '2026-01-01' },
    { id: 'name-2', treatment_type_id: 'crown', organization_id: 'noor', name: 'تاج خزفي', created_at: '2026-01-02' },
    { id: 'name-3', treatment_type_id: 'crown', organization_id: 'amal', name: 'غطاء', created_at: '2025-01-01' },
  );
  // The treatment belongs to `sara-here` while its appointment is assigned to `omar-here`, which
  // shows that the two member columns aren't mixed up. The second treatment has no type.
  await insert(
    'treatments',
    {
      id: 'root',
      patient_profile_id: 'rana',
      treatment_type_id: 'crown',
      assigned_organization_member_id: 'sara-here',
    },
    { id: 'other', patient_profile_id: 'rana' },
  );
  // Two teeth on one treatment must end up in one list and not in two rows.
  await insert(
    'treatment_tooth_associations',
    ...['Tooth36', 'Tooth37'].map((tooth_id) => ({ id: tooth_id, treatment_id: 'root', tooth_id })),
  );
  // Shared by the appointments below. They are inserted out of order, so the expected order can
  // only come from the query.
  const visit = { patient_profile_id: 'rana', starts_at: '2026-03-01T08:00:00.000Z' };
  await insert(
    'patient_appointments',
    { ...visit, id: 'first' },
    {
      ...visit,
      id: 'last',
      starts_at: '2026-05-01T08:00:00.000Z',
      treatment_id: 'root',
      assigned_organization_member_id: 'omar-here',
      assigned_chair_id: 'window',
    },
    { ...visit, id: 'between', starts_at: '2026-04-01T08:00:00.000Z', treatment_id: 'other' },
    { ...visit, id: 'of another', patient_profile_id: 'samer' },
  );

  const rows = await read('rana');
  expect(rows.map(({ key }) => key)).toEqual(['last', 'between', 'first']);
  // Of the two names that the clinic `noor` gave the service, the one created first wins. The name
  // from `amal` is older still but belongs to another organization. The translations give way to
  // the clinic's own name.
  expect(rows[0]).toMatchObject({
    id: 'last',
    treatment_type_id: 'crown',
    treatment_type_name: 'تلبيسة',
    treatment_assigned_organization_member_id: 'sara-here',
    assigned_doctor_user_id: 'omar',
    assigned_doctor_first_name: 'عمر',
    chair_hex_color: '#0891b2',
    patient_first_name: 'رنا',
    tooth_ids: '["Tooth36","Tooth37"]',
  });
  // This appointment has no treatment, doctor or chair, and the left joins keep it with nulls. Its
  // teeth are an empty JSON list and not null.
  expect(rows[2]).toMatchObject({
    treatment_type_name: null,
    treatment_assigned_organization_member_id: null,
    assigned_doctor_user_id: null,
    chair_hex_color: null,
    tooth_ids: '[]',
  });
  expect((await read('rana', 'root')).map(({ id }) => id)).toEqual(['last']);
  // An empty treatment id counts as none, so all three appointments come back.
  expect((await read('rana', '')).length).toBe(3);
  // `samer` has an appointment and `root` has one too, but not the same one: both conditions must
  // hold.
  expect(await read('samer', 'root')).toEqual([]);
});

/**
 * Each row's id is its position in the arguments, so the expected keys below show which start went
 * where.
 */
const at = (...starts: (string | null)[]) =>
  toPatientAppointmentEntries(
    starts.map(
      (starts_at, id) => ({ id: `${id}`, starts_at, treatment_type_name: null }) as PatientAppointmentQueryRow,
    ),
  );

// Each case gives its name, the zone, the starts and the expected keys. Cairo's clock goes back at
// the end of 29 October 2026, so that day lasts from 21:00Z on the 28th to 22:00Z on the 29th. The
// starts at 21:30Z on both dates fall within it, and 22:30Z is already 00:30 on the 30th. In São
// Paulo, 02:30Z is still 23:30 of the day before.
it.each<[string, string, (string | null)[], string[]]>([
  ['nothing', 'UTC', [], []],
  [
    'one day above the day before it',
    'Asia/Damascus',
    ['2026-05-02T11:00:00Z', '2026-05-02T08:00:00Z', '2026-05-01T08:00:00Z'],
    ['header-2026-05-02', '0', '1', 'header-2026-05-01', '2'],
  ],
  [
    'no appointment without a start, which is left out',
    'UTC',
    [null, '2026-05-01T08:00:00Z'],
    ['header-2026-05-01', '1'],
  ],
  ['the day that it is here, not in Greenwich', 'Asia/Damascus', ['2026-05-01T21:30:00Z'], ['header-2026-05-02', '0']],
  ['the same moment further west', 'America/Sao_Paulo', ['2026-05-01T02:30:00Z'], ['header-2026-04-30', '0']],
  [
    'both ends of a day of 25 hours',
    'Africa/Cairo',
    ['2026-10-29T22:30:00Z', '2026-10-29T21:30:00Z', '2026-10-28T21:30:00Z'],
    ['header-2026-10-30', '0', 'header-2026-10-29', '1', '2'],
  ],
])('puts headers above %s (%s)', (_case, zone, starts, keys) => {
  // Has to come before the grouping, which formats the dates in the zone of the process.
  vi.stubEnv('TZ', zone);
  expect(at(...starts).map(keyOfEntry)).toEqual(keys);
});

it('has a text for a service without a name', () => {
  // The entry at 0 is the day's heading, so the appointment is at 1.
  expect(at('2026-05-01T08:00:00Z')[1]).toMatchObject({ textValue: 'معالجة بدون اسم' });
});

it('exports the treatment, the times, the notes and the status', () => {
  const { title, filename, columns } = patientAppointmentsExportConfig;
  const row = { treatment_type_name: null, starts_at: 'start', ends_at: 'end', notes: null, status: null };
  expect([title, filename]).toEqual(['مواعيد المريض', 'patient-appointments']);
  // A column without a type counts as text here. The missing status is expected to read like
  // `scheduled`.
  expect(
    Object.values(columns).map(({ header, accessor, type = 'text', width }) => [header, accessor(row), type, width]),
  ).toEqual([
    ['نوع المعالجة', null, 'text', 20],
    ['يبدأ في', 'start', 'datetime', 16],
    ['ينتهي في', 'end', 'datetime', 16],
    ['ملاحظات', null, 'text', 30],
    ['الحالة', getAppointmentStatusLabel('scheduled'), 'text', 10],
  ]);
});
