import { type RawBuilder, sql } from 'kysely';

type Options = {
  organizationId: string;
  /** Whether the clinic offers the services that all clinics share. */
  showPublic: boolean;
  /** The column with the id of the clinic's own values for the service. */
  customizationIdColumn: string;
};

/**
 * The services that a clinic sees: its own, and the shared ones. Without `showPublic`, only those shared ones for which
 * it has own values.
 */
export const visibleTreatmentTypesWhere = ({
  organizationId,
  showPublic,
  customizationIdColumn,
}: Options): RawBuilder<boolean> => {
  const owner = sql.ref('treatment_types.organization_id');
  const isShown = showPublic ? sql`` : sql` and ${sql.ref(customizationIdColumn)} is not null`;
  return sql`(${owner} = ${organizationId} or (${owner} is null${isShown}))`;
};
