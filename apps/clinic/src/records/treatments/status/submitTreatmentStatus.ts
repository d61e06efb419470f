/*
 * Changes a status and returns a function that undoes the change, each in a transaction of its
 * own. The dates are read before and after the change: the former pair is what an undo writes
 * back, the given pair is what it must still find stored.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';
import { TREATMENT_GONE_ERROR } from '../submitTreatment';
import { applyTreatmentStatusChange, type TreatmentStatus, timeOf } from './treatmentStatus';

export const DATES_CHANGED_SINCE_ERROR = 'غُيّرت تواريخ المعالجة مرة أخرى في هذه الأثناء، وبقيت كما هي الآن.';

/**
 * Throwing here rolls back the surrounding transaction, so a missing treatment ends the change or
 * the undo before anything is written.
 */
const readDates = async (transaction: Kysely<ClinicDatabase>, id: string) => {
  const stored = transaction.selectFrom('treatments').select(['starts_at', 'ends_at']).where('id', '=', id);
  const dates = await stored.executeTakeFirst();
  if (!dates) throw new UserFacingError(TREATMENT_GONE_ERROR);
  return dates;
};

/**
 * Changes a treatment's status, starting from its stored dates. `takeBack` restores these exactly; it fails if the dates
 * were changed again since.
 */
export const submitTreatmentStatus = (db: Kysely<ClinicDatabase>, id: string, status: TreatmentStatus) =>
  db.transaction().execute(async (transaction) => {
    const former = await readDates(transaction, id);
    const event = await applyTreatmentStatusChange(transaction, { id, starts_at: former.starts_at }, status);
    // Read back, because `applyTreatmentStatusChange` picks the time itself and returns just the
    // event.
    const given = await readDates(transaction, id);
    const takeBack = () =>
      db.transaction().execute(async (later) => {
        const stored = await readDates(later, id);
        // Compared as times: a sync may write the same instant otherwise.
        const isChanged = (['starts_at', 'ends_at'] as const).some(
          (date) => timeOf(stored[date]) !== timeOf(given[date]),
        );
        if (isChanged) throw new UserFacingError(DATES_CHANGED_SINCE_ERROR);
        const updated_at = new Date().toISOString();
        // `former` holds just the two dates, so later edits to other columns, such as notes,
        // survive the undo.
        await later
          .updateTable('treatments')
          .set({ ...former, updated_at })
          .where('id', '=', id)
          .execute();
      });
    return { event, takeBack };
  });
