import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { parseQuestionnaire } from '../questionnaire/parseQuestionnaire';
import { currentVersionId } from './currentVersionId';
import type { EditableItem } from './EditableItem';
import { extractEditableItems } from './extractEditableItems';

/** The questions of a template as they are now; undefined if they can't be read. */
export const readTemplateItems = async (
  db: Kysely<ClinicDatabase>,
  templateId: string,
): Promise<EditableItem[] | undefined> => {
  const version = await db
    .selectFrom('form_template_versions')
    .select('questionnaire_json')
    .where('id', '=', currentVersionId(templateId))
    .executeTakeFirst();
  const questionnaire = parseQuestionnaire(version?.questionnaire_json);
  return questionnaire && extractEditableItems(questionnaire);
};
