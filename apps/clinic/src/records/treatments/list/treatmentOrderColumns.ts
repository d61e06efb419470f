import { sql } from 'kysely';

/**
 * The index `treatment_order` has all columns by which the clinic's treatments are filtered and sorted, so even rare
 * matches are found without reading rows. SQLite uses its id only if the expression is written exactly like this. The
 * unary plus keeps it from using smaller indexes, for which it would have to read the rows.
 */
export const TREATMENT_ID = sql<string>`CAST(${sql.ref('treatments.id')} as TEXT)`;
export const TREATMENT_PATIENT = sql<string>`+${sql.ref('treatments.patient_profile_id')}`;
export const TREATMENT_SERVICE = sql<string>`+${sql.ref('treatments.treatment_type_id')}`;
export const TREATMENT_DOCTOR = sql<string | null>`+${sql.ref('treatments.assigned_organization_member_id')}`;
export const TREATMENT_START = sql<string | null>`+${sql.ref('treatments.starts_at')}`;
