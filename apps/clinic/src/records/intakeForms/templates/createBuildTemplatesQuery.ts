import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { RowOf } from '#/library/data/LiveQuery';
import { nameOrder } from '#/library/data/nameOrder';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { currentVersionId } from './currentVersionId';

/** The clinic's templates of both types, without archived ones. The questions are read only when one is used. */
export const createBuildTemplatesQuery = rememberBuilders(
  (organizationId: string) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('form_templates')
      .select(['id', 'name', 'type'])
      .select(({ ref }) => currentVersionId(ref('form_templates.id')).as('version_id'))
      .where('organization_id', '=', organizationId)
      .where('archived_at', 'is', null)
      .orderBy(nameOrder('name'))
      .orderBy('created_at')
      .orderBy('id'),
);

export type TemplateRow = RowOf<typeof createBuildTemplatesQuery>;
