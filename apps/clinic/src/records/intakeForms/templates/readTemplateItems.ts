import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { parseQuestionnaire } from '../questionnaire/parseQuestionnaire';
import { currentVersionId } from './currentVersionId';
import type { EditableItem } from './EditableItem';
import { extractEditableItems } from './extractEditableItems';

/** The questions of a template as they are now, and the version that has them; undefined if they can't be read. */
export const readTemplateItems = async (
  db: Kysely<ClinicDatabase>,
  templateId: string,
): Promise<{ versionId: string; items: EditableItem[] } | undefined> => {
  const version = await db
    .selectFrom('form_template_versions')
    .select(['id', 'questionnaire_json'])
    .where('id', '=', currentVersionId(templateId))
    .executeTakeFirst();
  const questionnaire = parseQuestionnaire(version?.questionnaire_json);
  return version && questionnaire && { versionId: version.id, items: extractEditableItems(questionnaire) };
};
