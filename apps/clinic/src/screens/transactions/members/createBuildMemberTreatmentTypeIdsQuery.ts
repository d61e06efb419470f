import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

/** The services that a member has done or is to do. */
export const createBuildMemberTreatmentTypeIdsQuery = (memberId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('treatments')
    .where('treatments.assigned_organization_member_id', '=', memberId)
    .where('treatments.treatment_type_id', 'is not', null)
    .select('treatments.treatment_type_id')
    .distinct();
