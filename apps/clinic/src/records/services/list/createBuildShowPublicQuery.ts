import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { fromDbBool } from '#/library/data/dbHelpers';
import type { RowOf } from '#/library/data/LiveQuery';
import { rememberBuilders } from '#/library/data/rememberBuilders';

export const createBuildShowPublicQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db.selectFrom('organizations').select('show_public_treatment_types').where('id', '=', organizationId),
);

/** Whether the clinic also offers the services that all clinics share; true by default. */
export const isPublicShown = (clinic: RowOf<typeof createBuildShowPublicQuery> | undefined): boolean =>
  fromDbBool(clinic?.show_public_treatment_types ?? true);
