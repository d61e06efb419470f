/*
 * Builds a query for the money still open on a patient's treatments, with the names and teeth
 * needed to label them. The outer function takes the filters and the inner one the database. Paid
 * and underpaid treatments come back too, so whoever runs it must pick out the negative amounts.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { remainingAmountSql } from '#/records/money/treatmentPaymentSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { readsBill, type TreatmentViewer } from '#/records/treatments/list/treatmentRows';
import { treatmentToothIdsExpr } from '#/records/treatments/treatmentToothIdsExpr';

type Options = {
  patientProfileId: string | null | undefined;
  /** Only this one. */
  treatmentId?: string | null;
  viewer: TreatmentViewer;
};

/** What is left to pay for each treatment whose bill the viewer may read: below 0 when too much was paid. */
export const createBuildOverpaidTreatmentsQuery =
  ({ patientProfileId, treatmentId, viewer }: Options) =>
  (db: Kysely<ClinicDatabase>) => {
    // Without a patient the comparison is with NULL, which is true for no row in SQL, so the
    // result is empty instead of covering all patients.
    const treatments = db
      .selectFrom('treatments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .where('treatments.patient_profile_id', '=', patientProfileId ?? null)
      .where(sql<boolean>`${readsBill(viewer)}`)
      .select([
        'treatments.id',
        'treatments.amount',
        'treatments.currency',
        treatmentServiceNameExpr().as('treatment_type_name'),
        treatmentToothIdsExpr().as('tooth_ids_array'),
        remainingAmountSql.as('remaining_amount'),
      ]);
    // Narrows the query that already has the patient and bill conditions, so the id of another
    // patient's treatment finds nothing.
    return treatmentId ? treatments.where('treatments.id', '=', treatmentId) : treatments;
  };
