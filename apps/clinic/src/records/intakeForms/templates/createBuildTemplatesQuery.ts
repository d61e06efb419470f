import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '../../../library/data/LiveQuery';

/** The clinic's templates of both types, but for archived ones. */
export const createBuildTemplatesQuery = (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
  db
    .selectFrom('form_templates')
    .select(['id', 'name', 'type'])
    .where('organization_id', '=', organizationId)
    .where('archived_at', 'is', null)
    .orderBy('name')
    .orderBy('created_at')
    .orderBy('id');

export type TemplateRow = RowOf<typeof createBuildTemplatesQuery>;
