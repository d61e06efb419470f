import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';

/** The selected treatments, with the names of their services. */
export const createBuildPatientTreatmentsForQuickPaymentQuery =
  ({ selectedTreatments }: { selectedTreatments: ReadonlySet<string> }) =>
  (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('treatments')
      .innerJoin('patient_profiles', 'patient_profiles.id', 'treatments.patient_profile_id')
      .selectAll('treatments')
      .select(treatmentServiceNameExpr().as('name'))
      .where('treatments.id', 'in', [...selectedTreatments]);
