import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { parseJsonArray } from '#/library/data/dbHelpers';

export type PatientRowLabel = {
  id: string;
  label: string | null;
  hex_color: string | null;
  /** Set if the application created the label, such as the one that an import gives to all its patients. */
  created_by_system_for_purpose: string | null;
};

/** The columns that `patientLists` adds: arrays as JSON texts. */
type WithListTexts = { phone_numbers: string; labels: string; label_ids: string };

/** A row of the list's query. */
export type PatientQueryRow = ClinicDatabase['patient_profiles'] &
  WithListTexts & {
    id: string;
    key: string;
    credit_balances_json: string;
    /** Only with the filter `overdue`. */
    remaining_amounts_json?: string;
    /** Only with the filter `treatmentCompleted`. */
    remaining_treatments?: number;
  };

type Decoded<Row> = Omit<Row, keyof WithListTexts> & {
  phone_numbers: string[];
  labels: PatientRowLabel[];
  label_ids: string[];
};

/** The decoded row, for lists, forms and exports. Phone numbers are in the user's order. */
export type PatientListRow = Decoded<PatientQueryRow>;

export const decodePatientRow = <Row extends WithListTexts>(row: Row): Decoded<Row> => ({
  ...row,
  phone_numbers: parseJsonArray(row.phone_numbers),
  labels: parseJsonArray<PatientRowLabel>(row.labels),
  label_ids: parseJsonArray(row.label_ids),
});
