import { expect, it } from 'vitest';
import { openTestDatabase } from '../../../../test/openTestDatabase';
import { buildExportPayload } from '../../../library/export/buildExportPayload';
import { type AppointmentFilters, defaultFormValues } from '../filters/calendarFilters';
import { appointmentsExportConfig } from './appointmentsExportConfig';

const row = {
  first_name: 'ليان',
  last_name: 'الأحمد',
  treatment_type_name: null,
  starts_at: '2026-12-22T08:00:00.000Z',
  ends_at: '2026-12-22T09:00:00.000Z',
  notes: null,
  status: null,
};

const exported = async (filters: Partial<AppointmentFilters> = {}) => {
  const { db, powersync } = await openTestDatabase();
  const clinic = { organization_id: 'clinic' };
  const patients = ['ليان', 'سامر'].map((first_name, index) => ({ ...clinic, id: `patient-${index}`, first_name }));
  await db
    .insertInto('patient_profiles')
    .values(patients as never)
    .execute();
  await db
    .insertInto('user_organization_associations')
    .values({ ...clinic, id: 'rana', user_id: 'user' } as never)
    .execute();
  await db
    .insertInto('user_profiles')
    .values({ id: 'rana', user_id: 'user', first_name: 'رنا' } as never)
    .execute();
  await db
    .insertInto('chairs')
    .values({ ...clinic, id: 'chair', name: 'كرسي ١' } as never)
    .execute();
  await db
    .insertInto('treatment_types')
    .values({ id: 'crown', name: 'تاج' } as never)
    .execute();
  const payload = await buildExportPayload({
    config: appointmentsExportConfig('ar-SY-u-nu-latn'),
    rows: [row],
    filters: { ...defaultFormValues, ...filters },
    db,
    organizationId: 'clinic',
    organizationName: 'الياسمين',
    locale: 'ar',
  });
  await powersync.close();
  return payload;
};

const TASKS = ['شامل المهام المكتملة', 'شامل المهام غير المكتملة'];

it('begins each row with its patient, and ends it with its status', async () => {
  const { columns, rows, filterSummary } = await exported();
  expect(columns.map(({ header }) => header)).toEqual([
    '#',
    'المريض',
    'نوع المعالجة',
    'يبدأ في',
    'ينتهي في',
    'ملاحظات',
    'الحالة',
  ]);
  expect([rows[0]?.[1]?.raw, rows[0]?.at(-1)?.raw]).toEqual(['ليان الأحمد', 'مجدول']);
  expect(filterSummary).toEqual(TASKS);
});

it.each<[Partial<AppointmentFilters>, string[]]>([
  [{ patientProfileIds: ['patient-0'] }, ['المريض: ليان']],
  [{ patientProfileIds: ['patient-0', 'patient-1', 'gone'] }, ['المرضى: ليان، سامر']],
  [{ patientProfileIds: ['gone'] }, []],
  [{ patientProfileIds: ['1', '2', '3', '4'] }, ['المرضى: 4 مرضى محددون']],
  [{ treatmentTypeIds: ['crown', null] }, ['الخدمة: تاج، بدون خدمة']],
  [{ assignedOrganizationMemberIds: ['rana', null] }, ['الطبيب المعالج: رنا، بدون طبيب']],
  [{ assignedOrganizationMemberIds: ['gone'] }, ['الطبيب المعالج: ']],
  [{ assignedChairIds: [null, 'chair'] }, ['الكرسي: كرسي ١، بدون كرسي']],
  [{ statuses: ['scheduled', 'cancelled'] }, ['الحالة: مجدول، ملغى']],
])('says of %j what it leaves', async (filters, lines) => {
  const { filterSummary } = await exported({ ...filters, showCompletedTasks: false, showIncompleteTasks: false });
  expect(filterSummary.map((line) => line.replace(/[\u2066-\u2069]/g, ''))).toEqual(lines);
});

it('says that appointments were left out', async () => {
  expect((await exported({ appointments: 'none' })).filterSummary).toEqual([...TASKS, 'بلا مواعيد']);
});
