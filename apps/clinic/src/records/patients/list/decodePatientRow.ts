import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { parseJsonArray } from '#/library/data/dbHelpers';

export type PatientRowLabel = {
  id: string;
  label: string | null;
  hex_color: string | null;
  /** Nobody chose it: an import marks all that it brought. */
  created_by_system_for_purpose: string | null;
};

/** What `patientLists` adds to a patient: lists as JSON text. */
type WithListTexts = { phone_numbers: string; labels: string; label_ids: string };

/** A patient as the list's query gives it: every column of the table and more. */
export type PatientQueryRow = ClinicDatabase['patient_profiles'] &
  WithListTexts & {
    id: string;
    key: string;
    credit_balances_json: string;
    /** Only while those who owe are listed. */
    remaining_amounts_json?: string;
    /** Only while those with finished treatments are listed. */
    remaining_treatments?: number;
  };

type Decoded<Row> = Omit<Row, keyof WithListTexts> & {
  phone_numbers: string[];
  labels: PatientRowLabel[];
  label_ids: string[];
};

/** The same patient for rows, forms and exports. Numbers stand in the order that somebody gave them. */
export type PatientListRow = Decoded<PatientQueryRow>;

export const decodePatientRow = <Row extends WithListTexts>(row: Row): Decoded<Row> => ({
  ...row,
  phone_numbers: parseJsonArray(row.phone_numbers),
  labels: parseJsonArray<PatientRowLabel>(row.labels),
  label_ids: parseJsonArray(row.label_ids),
});
