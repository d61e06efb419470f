/*
 * Turns the rows of the patient's treatments query into values for lists and for the form. The
 * query gives labels, label ids and teeth as JSON text; `decodeTreatmentRow` parses them into
 * arrays, and `toTreatmentRecord` takes the decoded row, not the raw one.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { parseJsonArray } from '#/library/data/dbHelpers';
import type { RowOf } from '#/library/data/LiveQuery';
import type { Complete } from '#/library/data/storedColumns';
import type { TreatmentRecord } from '../form/treatmentRecord';
import type { createBuildPatientTreatmentsQuery } from './createBuildPatientTreatmentsQuery';

/**
 * Derived from the query itself, so that a column changed there is checked here by the compiler.
 */
export type PatientTreatmentQueryRow = RowOf<typeof createBuildPatientTreatmentsQuery>;

export type TreatmentRowLabel = { id: string; label: string | null; hex_color: string | null };

/** A treatment for lists, forms and exports. */
export type PatientTreatmentRow = Omit<PatientTreatmentQueryRow, 'labels' | 'label_ids' | 'tooth_ids'> & {
  labels: TreatmentRowLabel[];
  label_ids: string[];
  tooth_ids: Enum<'ToothId'>[];
};

/**
 * The spread comes first, so that the parsed arrays replace the JSON text of the same names. A row
 * must be decoded just once, since the result no longer holds text to parse.
 */
export const decodeTreatmentRow = (row: PatientTreatmentQueryRow): PatientTreatmentRow => ({
  ...row,
  labels: parseJsonArray<TreatmentRowLabel>(row.labels),
  label_ids: parseJsonArray(row.label_ids),
  tooth_ids: parseJsonArray<Enum<'ToothId'>>(row.tooth_ids),
});

/** Converts a row to the values of the treatment form. */
export const toTreatmentRecord = (
  row: Omit<PatientTreatmentRow, 'treatment_type_name' | 'remaining_amount'>,
): Complete<TreatmentRecord> => ({
  id: row.id,
  treatment_type_id: row.treatment_type_id,
  notes: row.notes,
  starts_at: row.starts_at,
  ends_at: row.ends_at,
  amount: row.amount,
  currency: row.currency,
  assigned_organization_member_id: row.assigned_organization_member_id,
  assigned_organization_member_profit_share: row.assigned_organization_member_profit_share,
  assigned_organization_member_expense_share: row.assigned_organization_member_expense_share,
  label_ids: row.label_ids,
  involved_teeth: row.tooth_ids,
});
