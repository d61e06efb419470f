/*
 * Builds the query for the names and current versions of one organization's templates of one type,
 * without archived ones and sorted by name. The inner join pairs a template with its current
 * version alone, so a template that has none is missing from the result and `version_id` is never
 * null.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { rememberBuilders } from '../../../library/data/rememberBuilders';
import { currentVersionId } from '../templates/currentVersionId';

export type TemplateType = 'patient' | 'treatment';

/** What a new form can be begun from. The questions are read only then: they are long. */
export const createBuildOfferedTemplatesQuery = rememberBuilders(
  (organizationId: string, type: TemplateType) => (db: Kysely<ClinicDatabase>) =>
    db
      .selectFrom('form_templates')
      .innerJoin('form_template_versions', (join) =>
        join.on((row) => row('form_template_versions.id', '=', currentVersionId(row.ref('form_templates.id')))),
      )
      .where('form_templates.organization_id', '=', organizationId)
      .where('form_templates.type', '=', type)
      .where('form_templates.archived_at', 'is', null)
      .select(['form_templates.name', 'form_template_versions.id as version_id'])
      .orderBy('form_templates.name'),
);
