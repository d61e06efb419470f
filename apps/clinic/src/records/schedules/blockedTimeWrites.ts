import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '../../utils/createId';
import { storedTexts } from '../../utils/storedTexts';

type Db = Kysely<ClinicDatabase>;

/** Time without appointments as it is stored, but for what its writer adds. Without a member the clinic is closed. */
export type BlockedTimeValues = Pick<
  StoredRow<'member_blocked_times'>,
  'member_id' | 'starts_at' | 'ends_at' | 'start_date' | 'end_date' | 'reason'
>;

type Options = {
  /** Null for a new one. */
  id: string | null;
  organizationId: string;
  /** Of one that exists, what is missing stays as it is. */
  values: Partial<BlockedTimeValues>;
};

export const BLOCKED_TIME_GONE_ERROR = 'لم يُحفظ التغيير: حُذفت هذه الفترة في هذه الأثناء، أو لم تعد متاحة لك.';

export const submitBlockedTime = async (db: Db, { id, organizationId, values }: Options): Promise<void> => {
  const now = new Date().toISOString();
  const row = { ...values, ...storedTexts(values, ['reason']), updated_at: now };
  if (!id) {
    await db
      .insertInto('member_blocked_times')
      .values({ ...row, id: createId(), organization_id: organizationId, created_at: now } as never)
      .execute();
    return;
  }
  await db.transaction().execute(async (transaction) => {
    const stored = await transaction
      .selectFrom('member_blocked_times')
      .select('id')
      .where('id', '=', id)
      .executeTakeFirst();
    if (!stored) throw new Error(BLOCKED_TIME_GONE_ERROR);
    await transaction.updateTable('member_blocked_times').set(row).where('id', '=', id).execute();
  });
};

export const deleteBlockedTime = async (db: Db, id: string): Promise<void> => {
  await db.deleteFrom('member_blocked_times').where('id', '=', id).execute();
};
