/*
 * Describes the spreadsheet of the patient list. The columns turn each fetched row into cells, and
 * the describers turn the filters in force into Arabic lines that tell the reader which patients
 * the file holds. Most describers need just the filter's value; those for doctors and labels get
 * ids and look up the names in the database, which makes them asynchronous.
 */
import type { DescribeFilter, ExportConfig } from '#/library/export/ExportConfig';
import type { PatientListRow } from '#/records/patients/list/decodePatientRow';
import type { PatientFilters } from '#/records/patients/list/patientFilters';
import { nameGender } from '#/records/patients/nameGender';
import { readMemberNames } from '#/records/team/memberQueries';
import { searchLine } from '#/records/treatments/list/treatmentExport';
import { getFullName } from '#/utils/getFullName';
import { nameAgeBand } from '../filters/nameAgeBand';

type ExportedPatient = Pick<
  PatientListRow,
  | 'first_name'
  | 'last_name'
  | 'org_local_id'
  | 'phone_numbers'
  | 'date_of_birth'
  | 'gender'
  | 'note'
  | 'labels'
  | 'created_at'
>;

/**
 * Cells are joined with a Latin comma, the lines of the summary with an Arabic one. Both drop null
 * and empty texts first, so no separator is left dangling.
 */
const commaList = (texts: readonly (string | null)[]) => texts.filter(Boolean).join(', ');
const arabicList = (texts: readonly (string | null)[]) => texts.filter(Boolean).join('، ');

/** Imports and scans keep a date as it was written, even the 31st of February. */
const realDate = (date: string | null) => {
  // Null, or text that isn't in the form 1990-02-28, matches nothing, leaves `day` undefined and
  // is returned as it is.
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(date ?? '') ?? [];
  if (!day) return date;
  // A day past the end of its month rolls over: 1990-02-31 becomes the 3rd of March, 3 is not 31,
  // and the cell stays empty. Building and reading the date in UTC keeps the device's time zone
  // from shifting the day.
  return new Date(Date.UTC(Number(year), Number(month) - 1, Number(day))).getUTCDate() === Number(day) ? date : null;
};

const describeMembers: DescribeFilter<string[]> = async (ids, db) =>
  `الطبيب المعالج: ${arabicList((await readMemberNames(db, ids)).map(getFullName))}`;

const describeLabels: DescribeFilter<string[]> = async (ids, db) => {
  // Ids that no longer have a row simply add no name to the line.
  const labels = await db.selectFrom('patient_profile_labels').where('id', 'in', ids).select('label').execute();
  return `الوسوم: ${arabicList(labels.map(({ label }) => label))}`;
};

export const patientsExportConfig: ExportConfig<ExportedPatient, PatientFilters & { search: string | null }> = {
  title: 'المرضى',
  filename: 'patients',
  columns: {
    patient_name: { header: 'المريض', accessor: getFullName, width: 20 },
    org_local_id: { header: 'رقم الملف', accessor: ({ org_local_id }) => org_local_id, width: 12 },
    phone_number: { header: 'رقم الهاتف', accessor: ({ phone_numbers }) => commaList(phone_numbers), width: 15 },
    date_of_birth: {
      header: 'تاريخ الميلاد',
      type: 'date',
      // The workbook can be imported again, so a date that doesn't exist is left out here rather
      // than moved to another day.
      accessor: ({ date_of_birth }) => realDate(date_of_birth),
      width: 12,
    },
    gender: { header: 'الجنس', accessor: ({ gender }) => gender && nameGender(gender), width: 10 },
    notes: { header: 'ملاحظات', accessor: ({ note }) => note, width: 30 },
    labels: { header: 'الوسوم', accessor: ({ labels }) => commaList(labels.map(({ label }) => label)), width: 20 },
    created_at: { header: 'تاريخ الإنشاء', type: 'date', accessor: ({ created_at }) => created_at, width: 12 },
  },
  filterDescribers: {
    treatmentCompleted: () => 'المرضى الذين أنهوا المعالجة',
    today: () => 'مواعيد اليوم',
    thisWeek: () => 'مواعيد هذا الأسبوع',
    nextWeek: () => 'مواعيد الأسبوع القادم',
    overdue: () => 'ذمم مالية',
    hasBalance: () => 'لديهم رصيد',
    archived: () => 'الأرشيف',
    assignedToMemberIds: describeMembers,
    labelIds: describeLabels,
    // Names the bounds alone: { min: 3, max: 9, includeUnsetDob: true } reads «العمر: 3-9».
    ageRange: ({ min, max }) => `العمر: ${min}-${max}`,
    ageBands: (bands) => `العمر: ${arabicList(bands.map(nameAgeBand))}`,
    unsetDob: () => 'شامل تواريخ ميلاد غير محددة',
    gender: (genders) => `الجنس: ${arabicList(genders.map(nameGender))}`,
    search: searchLine,
    clear: null,
  },
};
