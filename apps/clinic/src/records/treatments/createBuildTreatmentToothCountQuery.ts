import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** Counts a treatment's teeth. A tooth that two devices added at once counts once. */
export const createBuildTreatmentToothCountQuery = (treatmentId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatment_tooth_associations')
    .select(({ fn }) => fn.count<number>('tooth_id').distinct().as('count'))
    .where('treatment_id', '=', treatmentId);
