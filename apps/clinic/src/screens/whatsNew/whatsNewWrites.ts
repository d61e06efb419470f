import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';

type Db = Kysely<ClinicDatabase>;

/** Records that the user has read a note. */
export const saveTipView = async (db: Db, view: { tip_id: string; user_id: string }): Promise<void> => {
  const now = new Date().toISOString();
  await db
    .insertInto('tip_views')
    .values({ ...view, id: createId(), created_at: now, updated_at: now })
    .execute();
};

/** Records which notes must not open by themselves again. */
export const saveDismissedTips = async (db: Db, preferencesId: string, tipTypes: readonly string[]): Promise<void> => {
  await db
    .updateTable('user_preferences')
    .set({ whats_new_dismissed_intrusive_tips: JSON.stringify(tipTypes), updated_at: new Date().toISOString() })
    .where('id', '=', preferencesId)
    .execute();
};
