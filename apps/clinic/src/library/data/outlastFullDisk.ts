import type { DBAdapter } from '@powersync/common';
import { UserFacingError } from '#/utils/UserFacingError';

const RESTART_FIRST =
  'امتلأت مساحة هذا الجهاز أثناء حفظ سابق. يجب تحرير مساحة عليه ثم فتح التطبيق من جديد، قبل حفظ شيء آخر.';

/**
 * On a full device, SQLite undoes a failed save by itself, and refuses to do so again. The query builder's driver would
 * then keep the lock for ever, and every later save would wait.
 *
 * If the save failed before its end, perhaps within what the sync engine adds to it, the engine has freed memory that
 * SQLite still uses. Later saves would seem to succeed, and store nothing: they are refused until the next start.
 */
export const outlastFullDisk = (database: Pick<DBAdapter, 'writeLock' | 'writeTransaction'>) => {
  const writeLock = database.writeLock.bind(database);
  const writeTransaction = database.writeTransaction.bind(database);
  let isDamaged = false;
  const demandWhole = () => {
    if (isDamaged) throw new UserFacingError(RESTART_FIRST);
  };

  database.writeLock = async (work, options) => {
    demandWhole();
    return writeLock(work, options);
  };
  database.writeTransaction = async (work, options) => {
    demandWhole();
    return writeTransaction((tx) => {
      const commit = tx.commit.bind(tx);
      const rollback = tx.rollback.bind(tx);
      let isAtEnd = false;
      tx.commit = () => {
        isAtEnd = true;
        return commit();
      };
      tx.rollback = () =>
        rollback().catch((error) => {
          isDamaged ||= !isAtEnd && /no transaction/.test(String(error));
        });
      return work(tx);
    }, options);
  };
};
