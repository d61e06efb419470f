import { type RawBuilder, sql } from 'kysely';

/** The newest version of a template, from which new forms are made. */
export const currentVersionId = (templateId: unknown): RawBuilder<string | null> => sql`(
  select id from form_template_versions
  where form_template_id = ${templateId}
  order by created_at desc, id desc
  limit 1
)`;
