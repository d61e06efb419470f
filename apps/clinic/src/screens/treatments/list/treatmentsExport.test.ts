/*
 * Runs the export configuration of the treatments list through the real payload builder against a
 * test database. The `exported` helper seeds what the filter descriptions look up, and the tests
 * then read the columns, the cells and the summary of filters.
 */
import { expect, it, onTestFinished } from 'vitest';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import type { ClinicTreatmentRow } from '#/records/treatments/list/clinicTreatmentRow';
import { EMPTY_TREATMENTS_FILTERS, type TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { openTestDatabase } from '#test/openTestDatabase';
import { treatmentsExportConfig, treatmentsExportFilters } from './treatmentsExport';

/**
 * Holds only the fields that the export needs, hence the cast. The nulls stand for what is missing
 * or withheld.
 */
const treatment = {
  patient_first_name: 'ليان',
  patient_last_name: 'الأحمد',
  treatment_type_name: null,
  amount: null,
  remaining_amount: null,
  currency: null,
  assigned_organization_member_user_first_name: 'رنا',
  assigned_organization_member_user_last_name: null,
  starts_at: null,
  ends_at: null,
  notes: null,
  labels: [],
} as unknown as ClinicTreatmentRow;

const exported = async (filters: Partial<TreatmentsFilters> = {}, searchText = '') => {
  const { db, powersync } = await openTestDatabase();
  // Registered before the first insert, so the database is closed even if a later step fails.
  onTestFinished(() => powersync.close());
  // The second patient belongs to another clinic, and must not be named in the summary.
  await db
    .insertInto('patient_profiles')
    .values([
      { id: 'layan', organization_id: 'clinic', first_name: 'ليان', last_name: 'الأحمد' },
      { id: 'elsewhere', organization_id: 'other', first_name: 'سامي' },
    ] as never)
    .execute();
  // The numbering of teeth in the summary depends on this preference.
  await db
    .insertInto('organization_preferences')
    .values({ id: 'p', organization_id: 'clinic', tooth_numbering_system: 'uns' } as never)
    .execute();
  await db
    .insertInto('patient_profile_labels')
    .values({ id: 'diabetic', organization_id: 'clinic', label: 'سكري' } as never)
    .execute();
  return buildExportPayload({
    config: treatmentsExportConfig('ar-SY-u-nu-latn'),
    rows: [treatment],
    filters: treatmentsExportFilters({ ...EMPTY_TREATMENTS_FILTERS, ...filters }, searchText),
    db,
    organizationId: 'clinic',
    organizationName: 'الياسمين',
    locale: 'ar',
  });
};

it('begins each row with the patient, and leaves out what the member may not know', async () => {
  const { columns, rows, filterSummary } = await exported({}, ' ');
  // The configuration begins with the patient, so the `#` column is put in front of it by the
  // payload builder.
  expect(columns.map(({ header }) => header).slice(0, 4)).toEqual(['#', 'المريض', 'نوع المعالجة', 'المبلغ']);
  // A missing name of the service becomes an empty text, but missing amounts stay null.
  expect(rows[0]?.map(({ raw }) => raw).slice(0, 5)).toEqual([1, 'ليان الأحمد', '', null, null]);
  // The search was a single space, which counts as no search.
  expect(filterSummary).toEqual([]);
});

it('names the filters of the list', async () => {
  const { filterSummary } = await exported(
    {
      patientProfileIds: ['layan', 'elsewhere'],
      assignedDoctorIds: ['gone'],
      involvedTeeth: ['Tooth36', 'Tooth11'],
      patientLabelIds: ['diabetic'],
      treatmentStatuses: ['done'],
      startDate: new Date(2024, 2, 5).toISOString(),
    },
    ' تاج ',
  );
  // `Tooth11` and `Tooth36` become 8 and 19 in the clinic's numbering, in ascending order although
  // they were chosen the other way round. The unknown doctor keeps a line without a name, and the
  // search loses its outer spaces.
  expect(filterSummary).toEqual([
    'المريض: ليان الأحمد',
    'الطبيب المعالج: ',
    'الأسنان: 8 و19',
    'وسوم المريض: سكري',
    'الحالة: منتهية',
    'تاريخ البدء من: 5 آذار 2024',
    'البحث: «تاج»',
  ]);
});
