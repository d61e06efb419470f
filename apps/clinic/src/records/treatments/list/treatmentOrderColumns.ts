import { sql } from 'kysely';

/**
 * The index `treatment_order` holds all that narrows and sorts the clinic's treatments: even the rarest is found
 * without reading the others. It knows the id in these letters alone, and a plus keeps the database from smaller
 * indexes, which would lead it to the rows.
 */
export const TREATMENT_ID = sql<string>`CAST(${sql.ref('treatments.id')} as TEXT)`;
export const TREATMENT_PATIENT = sql<string>`+${sql.ref('treatments.patient_profile_id')}`;
export const TREATMENT_SERVICE = sql<string>`+${sql.ref('treatments.treatment_type_id')}`;
export const TREATMENT_DOCTOR = sql<string | null>`+${sql.ref('treatments.assigned_organization_member_id')}`;
