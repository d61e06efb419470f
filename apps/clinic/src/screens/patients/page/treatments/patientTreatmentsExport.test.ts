/*
 * Checks the export of a patient's treatments from end to end: the cells of each column, and the
 * lines that name the active filters and the search. Each case fills a fresh database with the
 * names behind the ids, builds the payload through the real config and compares the result.
 */
import { expect, it, onTestFinished } from 'vitest';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import {
  EMPTY_PATIENT_TREATMENTS_FILTERS,
  type PatientTreatmentsFilters,
} from '#/records/treatments/list/patientTreatmentsFilters';
import { openTestDatabase } from '#test/openTestDatabase';
import { patientTreatmentsExportConfig, patientTreatmentsExportFilters } from './patientTreatmentsExport';

/**
 * Picked for its edge cases: 99.9 - 33.3 gives 66.60000000000001 in floating point while the test
 * expects 66.6, the missing last name must leave no trailing space, and the empty label must not
 * leave a doubled comma.
 */
const treatment = {
  treatment_type_name: 'تاج',
  amount: 99.9,
  remaining_amount: 99.9 - 33.3,
  currency: 'USD',
  assigned_organization_member_user_first_name: 'رنا',
  assigned_organization_member_user_last_name: null,
  starts_at: '2024-03-05T10:00:00.000Z',
  ends_at: null,
  notes: null,
  labels: [{ label: 'A' }, { label: '' }, { label: 'B' }],
} as unknown as PatientTreatmentRow;

const exported = async (
  filters: Partial<PatientTreatmentsFilters> = {},
  searchText = '',
  rows: PatientTreatmentRow[] = [],
) => {
  const { db, powersync } = await openTestDatabase();
  // Registered right after opening, so the database is closed even when a later insert or
  // expectation fails.
  onTestFinished(() => powersync.close());
  // The doctor filter holds the id of this association, not the user id. The name is reached
  // through user_id, which is why the two ids differ here.
  await db
    .insertInto('user_organization_associations')
    .values({ id: 'rana', user_id: 'her', organization_id: 'clinic' } as never)
    .execute();
  await db
    .insertInto('user_profiles')
    .values({ id: 'her', user_id: 'her', first_name: 'رنا', last_name: 'الحلبي' } as never)
    .execute();
  await db
    .insertInto('treatment_types')
    .values([
      { id: 'crown', name: 'Crown' },
      { id: 'nameless', name: '' },
    ] as never)
    .execute();
  // Two organizations rename the same type. The summary must use the name of the exporting clinic,
  // neither the other one's nor the general name.
  await db
    .insertInto('treatment_type_organization_customizations')
    .values([
      { id: '1', treatment_type_id: 'crown', organization_id: 'clinic', name: 'تاج زيركون' },
      { id: '2', treatment_type_id: 'crown', organization_id: 'other', name: 'ي' },
    ] as never)
    .execute();
  await db
    .insertInto('treatment_labels')
    .values({ id: 'urgent', label: 'استعجال' } as never)
    .execute();
  return buildExportPayload({
    config: patientTreatmentsExportConfig('ar-SY-u-nu-latn'),
    rows,
    filters: patientTreatmentsExportFilters({ ...EMPTY_PATIENT_TREATMENTS_FILTERS, ...filters }, searchText),
    db,
    organizationId: 'clinic',
    organizationName: 'العيادة',
    locale: 'ar-SY-u-nu-latn',
  });
};

it('exports what the list shows', async () => {
  const { rows, columns } = await exported({}, '', [treatment, { ...treatment, amount: null, remaining_amount: null }]);
  // Keys each cell by its column header, so that a failure shows which column is wrong and a
  // missing or additional column fails as well.
  const cells = rows.map((row) => Object.fromEntries(row.map(({ raw }, index) => [columns[index]?.header, raw])));
  expect(cells[0]).toEqual({
    '#': 1,
    'نوع المعالجة': 'تاج',
    المبلغ: 99.9,
    المتبقي: 66.6,
    العملة: 'USD',
    'الطبيب المعالج': 'رنا',
    الحالة: 'جارية',
    'تاريخ البدء': treatment.starts_at,
    'تاريخ الانتهاء': null,
    ملاحظات: '',
    الوسوم: 'A, B',
  });
  // An unknown amount must stay null and not turn into 0.
  expect(cells[1]).toMatchObject({ المبلغ: null, المتبقي: null });
});

/**
 * Local midnight written in UTC. East of Greenwich the text falls on 4 March, yet the summary has
 * to say the 5th, so the date must be read back in local time.
 */
const midnight = new Date(2024, 2, 5).toISOString();

// Ids without a name are left out, and a filter with no names left gives no line. A null doctor
// stands for treatments without a doctor and does get a name. The search is trimmed, so blanks
// alone give no line.
it.each<[Partial<PatientTreatmentsFilters>, string, string[]]>([
  [{}, '  ', []],
  [{ statuses: ['done', 'upcoming'] }, '', ['الحالة: منتهية، قادمة']],
  [{ treatmentTypeIds: ['crown', 'nameless'] }, '', ['الخدمة: تاج زيركون']],
  [{ treatmentTypeIds: ['nameless'] }, '', []],
  [{ startDate: midnight, endDate: midnight }, '', ['تاريخ البدء من: 5 آذار 2024', 'تاريخ البدء إلى: 5 آذار 2024']],
  [{ paymentStatuses: ['partial'] }, '', ['حالة الدفع: مدفوعة جزئيًا']],
  [{ doctorIds: ['rana', null] }, '', ['الطبيب: رنا الحلبي، بدون طبيب']],
  [{ doctorIds: [null] }, '', ['الطبيب: بدون طبيب']],
  [{ doctorIds: ['gone'] }, '', []],
  [{ labelIds: ['urgent', 'gone'] }, '', ['وسوم المعالجة: استعجال']],
  [{ labelIds: ['gone'] }, ' تاج ', ['البحث: «تاج»']],
])('names the filters %j and the search "%s" in the file', async (filters, searchText, lines) => {
  expect((await exported(filters, searchText)).filterSummary).toEqual(lines);
});
