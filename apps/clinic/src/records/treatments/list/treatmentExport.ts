/*
 * Defines how treatments are written to an export: the columns with their accessors, and the lines
 * that say which filters were applied. Filters that hold ids first read the names from the
 * database, so their describers are async, while those for days and statuses work from the value
 * alone. The names then go through `lineOf`, which drops blank ones and gives null when none is
 * left.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import type { DescribeFilter, ExportConfig } from '#/library/export/ExportConfig';
import { createBuildChosenPatientsQuery } from '#/records/patients/filters/patientNamesQueries';
import { patientNameInFile } from '#/records/patients/namesakes/patientNameInFile';
import { readServiceNames } from '#/records/services/readServiceNames';
import { readMemberNames } from '#/records/team/memberQueries';
import { getFullName } from '#/utils/getFullName';
import { getTreatmentStatus, TREATMENT_STATUS_LABELS, type TreatmentStatus } from '../status/treatmentStatus';
import type { PatientTreatmentRow } from './patientTreatmentRow';

/**
 * Asks for just the fields that the columns read, and of a label just its text, so that rows of
 * other lists fit as well.
 */
type ExportedTreatment = Pick<
  PatientTreatmentRow,
  | 'treatment_type_name'
  | 'amount'
  | 'remaining_amount'
  | 'currency'
  | 'assigned_organization_member_user_first_name'
  | 'assigned_organization_member_user_last_name'
  | 'starts_at'
  | 'ends_at'
  | 'notes'
> & { labels: readonly { label: string | null }[] };

/** The columns of exported treatments. */
export const TREATMENT_EXPORT_COLUMNS: ExportConfig<ExportedTreatment>['columns'] = {
  treatment_type_name: {
    header: 'نوع المعالجة',
    // A treatment without a service gets an empty cell.
    accessor: ({ treatment_type_name }) => treatment_type_name ?? '',
    width: 20,
  },
  amount: { header: 'المبلغ', type: 'currency', accessor: ({ amount }) => amount, width: 12 },
  remaining_amount: {
    header: 'المتبقي',
    type: 'currency',
    // Null and 0 are returned as they are, so an amount that the user may not see stays null
    // instead of turning into a number.
    accessor: ({ remaining_amount }) => remaining_amount && roundToCents(remaining_amount),
    width: 12,
  },
  currency: { header: 'العملة', type: 'currencyName', accessor: ({ currency }) => currency, width: 8 },
  assigned_doctor: {
    header: 'الطبيب المعالج',
    // The row's long column names are mapped to the two that `getFullName` takes.
    accessor: (row) =>
      getFullName({
        first_name: row.assigned_organization_member_user_first_name,
        last_name: row.assigned_organization_member_user_last_name,
      }),
    width: 20,
  },
  status: { header: 'الحالة', accessor: (row) => TREATMENT_STATUS_LABELS[getTreatmentStatus(row)], width: 10 },
  starts_at: { header: 'تاريخ البدء', type: 'date', accessor: ({ starts_at }) => starts_at, width: 12 },
  ends_at: { header: 'تاريخ الانتهاء', type: 'date', accessor: ({ ends_at }) => ends_at, width: 12 },
  notes: { header: 'ملاحظات', accessor: ({ notes }) => notes ?? '', width: 30 },
  labels: {
    header: 'الوسوم',
    // Labels without text are dropped before joining, so that no stray commas appear: "a", null
    // and "b" give "a, b".
    accessor: ({ labels }) =>
      labels
        .map(({ label }) => label)
        .filter(Boolean)
        .join(', '),
    width: 20,
  },
};

/** The line that describes a filter by the names of its values; null if there are none. */
export const lineOf = (title: string, names: readonly (string | null | undefined)[]) =>
  names.some(Boolean) ? `${title}: ${names.filter(Boolean).join('، ')}` : null;

/**
 * No time zone is given, so the day is that of the device. A filter day stored as local midnight
 * therefore keeps its date, even where the same instant is still the day before in UTC.
 */
export const dayInFile = (day: Date, locale: string) =>
  new Intl.DateTimeFormat(locale, { day: 'numeric', month: 'long', year: 'numeric' }).format(day);

/**
 * The filter holds an instant as text, which is parsed before it is formatted.
 */
export const dayLine =
  (title: string, locale: string): DescribeFilter<string> =>
  (instant) =>
    lineOf(title, [dayInFile(new Date(instant), locale)]);

/**
 * The title is fixed first, so that lists with different wording can share the describer.
 */
export const patientsLine =
  (title: string): DescribeFilter<readonly string[]> =>
  async (ids, db, organizationId) => {
    // The clinic's id goes into the query along with the chosen ids.
    const patients = await createBuildChosenPatientsQuery(organizationId, ids)(db).execute();
    return lineOf(title, patients.map(patientNameInFile));
  };

export const servicesLine =
  (title: string): DescribeFilter<readonly string[]> =>
  async (ids, db, organizationId) =>
    lineOf(title, await readServiceNames(db, ids, organizationId));

/**
 * `treatmentFilterDescribers` passes this function on without a title, unlike `servicesLine`, so
 * whoever uses it has to call it with the title first.
 */
export const doctorsLine =
  (title: string): DescribeFilter<readonly (string | null)[]> =>
  async (ids, db) => {
    // Null is no id to look up, so it is taken out here and gets its own words below.
    const members = await readMemberNames(
      db,
      ids.filter((id) => id !== null),
    );
    // The words for "no doctor" come last. If null was not chosen, the entry is null and `lineOf`
    // drops it.
    return lineOf(title, [...members.map(getFullName), ids.includes(null) ? 'بدون طبيب' : null]);
  };

/**
 * Blank text is not caught here; `searchForExport` turns it into null beforehand.
 */
export const searchLine = (text: string) => `البحث: «${text}»`;

/** The functions that describe the filters of a treatment list in its export. */
export const treatmentFilterDescribers = (locale: string) => ({
  statuses: ((statuses) =>
    lineOf(
      'الحالة',
      statuses.map((status) => TREATMENT_STATUS_LABELS[status] ?? status),
    )) satisfies DescribeFilter<readonly TreatmentStatus[]>,
  services: servicesLine('الخدمة'),
  startDate: dayLine('تاريخ البدء من', locale),
  endDate: dayLine('تاريخ البدء إلى', locale),
  doctors: doctorsLine,
  labels: (async (ids, db) => {
    // Ids without a stored label are left out of the line, and the names come in the order of the
    // database, not of the filter.
    const labels = await db.selectFrom('treatment_labels').where('id', 'in', ids).select('label').execute();
    return lineOf(
      'وسوم المعالجة',
      labels.map(({ label }) => label),
    );
  }) satisfies DescribeFilter<readonly string[]>,
  search: searchLine,
});

/** The search text to describe in the export; null if it is blank. */
export const searchForExport = (text: string) => text.trim() || null;
