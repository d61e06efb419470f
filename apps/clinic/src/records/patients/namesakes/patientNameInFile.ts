import { isolate } from '@quorvelane/domain/arabic';
import type { ExportColumn } from '#/library/export/ExportConfig';
import { getFullName } from '#/utils/getFullName';

type Numbered = { patient_number?: string | null };
type Listed = Numbered & { patient_first_name: string | null; patient_last_name: string | null };

/** A patient's name in an exported or printed file, followed by what tells them from others of the same name. */
export const patientNameInFile = ({ patient_number, ...patient }: Parameters<typeof getFullName>[0] & Numbered) =>
  [getFullName(patient), patient_number && isolate(patient_number)].filter(Boolean).join(' ');

/** The column of patients in a list that is about other records, such as their payments. */
export const PATIENT_NAME_COLUMN: ExportColumn<Listed> = {
  header: 'المريض',
  accessor: ({ patient_first_name: first_name, patient_last_name: last_name, patient_number }) =>
    patientNameInFile({ first_name, last_name, patient_number }),
  width: 20,
};
