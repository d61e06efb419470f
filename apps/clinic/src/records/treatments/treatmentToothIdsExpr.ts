import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { sql } from 'kysely';

type TreatmentId = 'treatments.id' | `${keyof ClinicDatabase}.treatment_id`;

/** A subquery for a treatment's distinct teeth, as JSON text. */
export const treatmentToothIdsExpr = (treatmentId: TreatmentId = 'treatments.id') =>
  sql<string>`(select json_group_array(distinct tooth_id) from treatment_tooth_associations
    where treatment_id = ${sql.ref(treatmentId)})`;
