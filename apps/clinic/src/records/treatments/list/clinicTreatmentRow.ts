/*
 * Extends the decoded treatment row with the columns that tell whose treatment it is.
 */
import type { RowOf } from '#/library/data/LiveQuery';
import type { createBuildClinicTreatmentsQuery } from './createBuildClinicTreatmentsQuery';
import { decodeTreatmentRow, type PatientTreatmentRow } from './patientTreatmentRow';

export type ClinicTreatmentQueryRow = RowOf<typeof createBuildClinicTreatmentsQuery>;

/** A treatment with its patient, for lists and exports of the whole clinic. */
export type ClinicTreatmentRow = PatientTreatmentRow &
  Pick<
    ClinicTreatmentQueryRow,
    'patient_profile_id' | 'patient_first_name' | 'patient_last_name' | 'patient_archived_at' | 'patient_number'
  >;

/**
 * The decoded fields are spread last, so that they replace raw columns of the same name. The
 * patient's columns pass through unchanged.
 */
export const decodeClinicTreatmentRow = (row: ClinicTreatmentQueryRow): ClinicTreatmentRow => ({
  ...row,
  ...decodeTreatmentRow(row),
});
