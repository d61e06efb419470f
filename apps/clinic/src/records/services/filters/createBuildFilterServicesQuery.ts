import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { createBuildTreatmentTypeComboboxQuery } from '../list/createBuildTreatmentTypeComboboxQuery';

/** Whether the clinic neither sees the shared service any longer nor has a treatment with it. */
const isUnused = (organizationId: string) => sql`treatment_types.organization_id is null
  and treatment_type_organization_customizations.id is null
  and not exists (
    select 1 from treatments where treatment_type_id = treatment_types.id
      and (select organization_id from patient_profiles where id = treatments.patient_profile_id) = ${organizationId}
  )`;

/**
 * All services to filter by. Those that a clinic no longer sees, because it hides what all clinics share, are marked:
 * but for those that a treatment has, nothing would be found by them.
 */
export const createBuildFilterServicesQuery =
  (organizationId: string, showPublic: boolean) => (db: Kysely<ClinicDatabase>) =>
    createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived: false })(db).select(
      (showPublic ? sql<number>`0` : sql<number>`(${isUnused(organizationId)})`).as('is_hidden'),
    );
