import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { serverNow } from '#/library/api/serverClock';
import { createId } from '#/utils/createId';
import { UserFacingError } from '#/utils/UserFacingError';
import type { Questionnaire } from '../questionnaire/questionnaire';
import { buildQuestionnaire } from './buildQuestionnaire';
import type { TemplateFormValues, TemplateType } from './EditableItem';

const GONE = 'لم يُحفظ التغيير: أُرشف هذا النموذج في هذه الأثناء، أو لم يعد متاحًا لك.';

type Db = Kysely<ClinicDatabase>;
type Submitted = {
  values: TemplateFormValues;
  /** Absent for a new template. */
  editId?: string | null;
  /** The version with which the template was opened. */
  openedVersionId?: string;
  type: TemplateType;
  organizationId: string;
};

/** The time of the next version: after all others, even if a device's clock was ahead, since the newest one counts. */
const timeOfNext = async (db: Db, templateId: string): Promise<string> => {
  const newest = await db
    .selectFrom('form_template_versions')
    .select('created_at')
    .where('form_template_id', '=', templateId)
    .orderBy('created_at', 'desc')
    .limit(1)
    .executeTakeFirst();
  return new Date(Math.max(serverNow(), newest?.created_at ? Date.parse(newest.created_at) + 1 : 0)).toISOString();
};

/**
 * Adds or changes a template. Its questions become a new version: forms that were filled in keep theirs. The version
 * says from which one it was made, so that the server can merge what a colleague has changed since.
 */
export const submitTemplate = (db: Db, { values, editId, openedVersionId, type, organizationId }: Submitted) =>
  db.transaction().execute(async (transaction) => {
    const name = values.name.trim();
    const id = editId || createId();
    const now = await timeOfNext(transaction, id);
    if (editId) {
      const stored = await transaction
        .selectFrom('form_templates')
        .select('archived_at')
        .where('id', '=', id)
        .executeTakeFirst();
      if (!stored || stored.archived_at) throw new UserFacingError(GONE);
      await transaction.updateTable('form_templates').set({ name, updated_at: now }).where('id', '=', id).execute();
    } else {
      const row = { id, organization_id: organizationId, name, type, created_at: now, updated_at: now };
      await transaction
        .insertInto('form_templates')
        .values(row as StoredRow<'form_templates'>)
        .execute();
    }
    const questionnaire: Questionnaire = {
      ...buildQuestionnaire(name, values.items ?? []),
      ...(openedVersionId && { derivedFrom: [openedVersionId] }),
    };
    await transaction
      .insertInto('form_template_versions')
      .values({
        id: createId(),
        form_template_id: id,
        questionnaire_json: JSON.stringify(questionnaire),
        created_at: now,
      })
      .execute();
    return { id, name, isEdit: Boolean(editId) };
  });
