import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { parseJsonArray } from '../../../library/data/dbHelpers';

export type PatientRowLabel = { id: string; label: string | null; hex_color: string | null };

/** A patient as the list's query gives it: every column of the table, and lists as JSON text. */
export type PatientQueryRow = ClinicDatabase['patient_profiles'] & {
  id: string;
  key: string;
  phone_numbers: string;
  labels: string;
  label_ids: string;
  credit_balances_json: string;
  /** Only while those who owe are listed. */
  remaining_amounts_json?: string;
  /** Only while those with finished treatments are listed. */
  remaining_treatments?: number;
};

/** The same patient for rows, forms and exports. Numbers stand in the order that somebody gave them. */
export type PatientListRow = Omit<PatientQueryRow, 'phone_numbers' | 'labels' | 'label_ids'> & {
  phone_numbers: string[];
  labels: PatientRowLabel[];
  label_ids: string[];
};

export const decodePatientRow = (row: PatientQueryRow): PatientListRow => ({
  ...row,
  phone_numbers: parseJsonArray(row.phone_numbers),
  labels: parseJsonArray<PatientRowLabel>(row.labels),
  label_ids: parseJsonArray(row.label_ids),
});
