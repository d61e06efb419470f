/*
 * Describes the export of the patient list column by column, turning raw database values into
 * readable cells. Lists arrive as JSON text and are parsed and joined within the accessors. No
 * filter is described.
 */
import { parseJsonArray } from '../../library/data/dbHelpers';
import type { ExportConfig } from '../../library/export/ExportConfig';
import { getFullName } from '../../utils/getFullName';

/** As the database gives it: lists are JSON text. */
export type ExportedPatient = {
  first_name: string | null;
  last_name: string | null;
  org_local_id: string | null;
  date_of_birth: string | null;
  gender: string | null;
  note: string | null;
  created_at: string | null;
  phone_numbers: string;
  labels: unknown;
};

/**
 * A code that is not listed is exported as it stands, and a null gender stays null.
 */
const GENDERS: Readonly<Record<string, string>> = { m: 'ذكر', f: 'أنثى' };

/**
 * Drops null and empty texts before joining, so ['A', '', 'B'] gives 'A, B' and an empty list
 * gives an empty text.
 */
const joined = (texts: readonly (string | null)[]) => texts.filter(Boolean).join(', ');

export const patientsExportConfig: ExportConfig<ExportedPatient> = {
  title: 'المرضى',
  filename: 'patients',
  columns: {
    patient_name: { header: 'المريض', accessor: getFullName, width: 20 },
    org_local_id: { header: 'رقم الملف', accessor: (patient) => patient.org_local_id, width: 12 },
    phone_number: {
      header: 'رقم الهاتف',
      accessor: ({ phone_numbers }) => joined(parseJsonArray(phone_numbers)),
      width: 15,
    },
    date_of_birth: { header: 'تاريخ الميلاد', type: 'date', accessor: (patient) => patient.date_of_birth, width: 12 },
    gender: { header: 'الجنس', accessor: ({ gender }) => GENDERS[gender ?? ''] ?? gender, width: 10 },
    notes: { header: 'ملاحظات', accessor: ({ note }) => note, width: 30 },
    labels: {
      header: 'الوسوم',
      // Labels are objects with a label field, unlike the phone numbers, which are plain texts, so
      // the names are picked out before joining.
      accessor: ({ labels }) =>
        joined(parseJsonArray<{ label: string | null }>(labels as string).map(({ label }) => label)),
      width: 20,
    },
    created_at: { header: 'تاريخ الإنشاء', type: 'date', accessor: (patient) => patient.created_at, width: 12 },
  },
  filterDescribers: {},
};
