import { type RawBuilder, sql } from 'kysely';

type Options = {
  organizationId: string;
  /** Whether the clinic offers what all clinics share. */
  showPublic: boolean;
  /** Holds the id of what the clinic has settled for the service, such as its price. */
  customizationIdColumn: string;
};

/** The services that a clinic sees: its own, and of the shared ones all, or only those it has settled something for. */
export const visibleTreatmentTypesWhere = ({
  organizationId,
  showPublic,
  customizationIdColumn,
}: Options): RawBuilder<boolean> => {
  const owner = sql.ref('treatment_types.organization_id');
  const isShown = showPublic ? sql`` : sql` and ${sql.ref(customizationIdColumn)} is not null`;
  return sql`(${owner} = ${organizationId} or (${owner} is null${isShown}))`;
};
