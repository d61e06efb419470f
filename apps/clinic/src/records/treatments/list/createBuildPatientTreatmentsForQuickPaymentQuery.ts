import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { translatedNameExpr } from '../../services/treatmentTypeNames';
import { treatmentsWithService } from './treatmentsWithService';

/** The treatments that somebody chose, each with the name of its service. */
export const createBuildPatientTreatmentsForQuickPaymentQuery =
  ({ selectedTreatments }: { selectedTreatments: ReadonlySet<string> }) =>
  (db: Kysely<ClinicDatabase>) =>
    treatmentsWithService(db)
      .selectAll('treatments')
      .select(translatedNameExpr().as('name'))
      .where('treatments.id', 'in', [...selectedTreatments]);
