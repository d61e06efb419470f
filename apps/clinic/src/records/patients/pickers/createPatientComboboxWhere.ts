/*
 * Builds the SQL condition for the patients that a picker may offer.
 */
import { type RawBuilder, sql } from 'kysely';

export type PatientComboboxOptions = {
  organizationId: string;
  /** The selected patient, who is offered even if archived. */
  keepPatientId?: string | null;
};

export const createPatientComboboxWhere = ({
  organizationId,
  keepPatientId,
}: PatientComboboxOptions): RawBuilder<boolean> => {
  const isOffered = sql`patient_profiles.archived_at is null`;
  // Without the parentheses, the "or" would let in the kept patient from any organization.
  return sql`patient_profiles.organization_id = ${organizationId}
    and ${keepPatientId ? sql`(${isOffered} or patient_profiles.id = ${keepPatientId})` : isOffered}`;
};
