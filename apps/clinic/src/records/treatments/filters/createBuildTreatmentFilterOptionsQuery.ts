/*
 * Takes the filter values in a first call and the database in a second, which returns a query that
 * has not yet run. No column is selected from `patient_profiles`: the inner join is there so that
 * the clinic can be checked. Without chosen types, `$if` leaves the `in` condition out, because an
 * empty list there would match no treatment.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import { treatmentToothIdsExpr } from '../treatmentToothIdsExpr';

type Options = {
  /**
   * Compared with the clinic of the patient's profile, not with a column of the treatment.
   */
  organizationId: string;
  patientProfileId: string;
  /** Empty means all. */
  treatmentTypeIds?: readonly string[];
};

/** One patient's treatments as filter options, newest first; none for a patient of another clinic. */
export const createBuildTreatmentFilterOptionsQuery =
  ({ organizationId, patientProfileId, treatmentTypeIds = [] }: Options) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .select([
        'treatments.id',
        'treatments.id as key',
        'treatments.notes',
        'treatments.starts_at',
        'treatments.ends_at',
        'treatments.created_at',
        treatmentServiceNameExpr().as('treatment_type_name'),
        treatmentToothIdsExpr().as('tooth_ids'),
      ])
      .where('treatments.patient_profile_id', '=', patientProfileId)
      .where('patient_profiles.organization_id', '=', organizationId)
      .$if(treatmentTypeIds.length > 0, (query) => query.where('treatments.treatment_type_id', 'in', treatmentTypeIds))
      .orderBy('treatments.created_at', 'desc');
