/*
 * Provides the steps for correcting a row of `transactions`: the id decides between insert and
 * update, the stored row is read first, and that same row then supplies the id and the creator to
 * the update.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { renewConversions } from '#/records/money/renewConversions';
import { UserFacingError } from '#/utils/UserFacingError';

type Db = Kysely<ClinicDatabase>;
type Changes = Partial<StoredRow<'transactions'>>;

export const TRANSACTION_GONE_ERROR = 'لم تُحفظ التعديلات: حُذفت هذه المعاملة في هذه الأثناء، أو لم تعد متاحة لك.';

export const resolveSubmitTransactionMode = (id: string | null | undefined): 'insert' | 'update' =>
  id ? 'update' : 'insert';

/** The member who recorded a transaction stays responsible for it, whoever corrects it later. */
export const assertCreatedByMemberUnchanged = (createdBy: string | null | undefined, changes: Changes): void => {
  // The presence of the key counts: changes without it pass, while an explicit null is refused if
  // a member is recorded.
  if (!('created_by_member_id' in changes)) return;
  const [before, after] = [createdBy ?? null, changes.created_by_member_id ?? null];
  if (before === after) return;
  throw new UserFacingError(
    `لا يمكن تغيير منشئ المعاملة بعد إنشائها (created_by_member_id is immutable on update: ${before} → ${after})`,
  );
};

export const readStoredTransaction = async (db: Db, id: string) => {
  const stored = await db.selectFrom('transactions').selectAll().where('id', '=', id).executeTakeFirst();
  // Stops a correction early, since an update that matches no row would otherwise pass silently.
  if (!stored) throw new UserFacingError(TRANSACTION_GONE_ERROR);
  return stored;
};

/** Call it within a database transaction. */
export const updateTransaction = async (
  transaction: Db,
  stored: StoredRow<'transactions'>,
  changes: Changes,
): Promise<void> => {
  assertCreatedByMemberUnchanged(stored.created_by_member_id, changes);
  await transaction.updateTable('transactions').set(changes).where('id', '=', stored.id).execute();
  // Comes after the update, but `stored` is still the row as it was read before the change.
  await renewConversions(transaction, 'transactions', [stored]);
};
