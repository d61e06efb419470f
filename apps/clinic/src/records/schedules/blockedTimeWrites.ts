import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import { parseISO } from 'date-fns';
import type { Kysely } from 'kysely';
import { type EditedColumns, type StoredValues, storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { storedText } from '#/utils/storedText';
import { UserFacingError } from '#/utils/UserFacingError';
import {
  CHANGED_SINCE_ERROR,
  changeTimes,
  isSameTimes,
  type TakeBack,
  type TimeChange,
  type Times,
} from './timeChange';

type Db = Kysely<ClinicDatabase>;

/** The columns that the form edits, except those for the time and the member. */
export const BLOCKED_TIME_COLUMNS = { reason: storedText } satisfies EditedColumns<'member_blocked_times'>;

/** An absence as it is stored, except for what its writer adds. Without a member, it is a closure of the clinic. */
export type BlockedTimeValues = StoredValues<typeof BLOCKED_TIME_COLUMNS> &
  Pick<StoredRow<'member_blocked_times'>, 'member_id' | 'starts_at' | 'ends_at' | 'start_date' | 'end_date'>;

type Options = {
  /** Null for a new absence or closure. */
  id: string | null;
  organizationId: string;
  /** In an edit, missing columns stay as they are. */
  values: Partial<BlockedTimeValues>;
};

export const BLOCKED_TIME_GONE_ERROR = 'لم يُحفظ التغيير: حُذفت هذه الفترة في هذه الأثناء، أو لم تعد متاحة لك.';

const getStored = async (transaction: Db, id: string) => {
  const stored = await transaction
    .selectFrom('member_blocked_times')
    .select(['starts_at', 'ends_at', 'start_date', 'end_date'])
    .where('id', '=', id)
    .executeTakeFirst();
  if (!stored) throw new UserFacingError(BLOCKED_TIME_GONE_ERROR);
  return stored;
};

export const submitBlockedTime = async (
  db: Db,
  { id, organizationId, values }: Options,
): Promise<{ blockedTimeId: string }> => {
  const now = new Date().toISOString();
  const row = { ...values, ...storedColumns(BLOCKED_TIME_COLUMNS, values), updated_at: now };
  if (!id) {
    const blockedTimeId = createId();
    await db
      .insertInto('member_blocked_times')
      .values({ ...row, id: blockedTimeId, organization_id: organizationId, created_at: now } as never)
      .execute();
    return { blockedTimeId };
  }
  await db.transaction().execute(async (transaction) => {
    await getStored(transaction, id);
    await transaction.updateTable('member_blocked_times').set(row).where('id', '=', id).execute();
  });
  return { blockedTimeId: id };
};

const timesOf = ({ starts_at, ends_at, start_date, end_date }: Awaited<ReturnType<typeof getStored>>): Times => ({
  startDate: parseISO(start_date ?? starts_at ?? ''),
  endDate: parseISO(end_date ?? ends_at ?? ''),
});

type Change = { blockedTimeId: string; change: TimeChange };

/**
 * Moves or resizes an absence or closure; one of whole days then has times instead. Returns how to undo it, or null if
 * nothing changed.
 */
export const submitBlockedTimeChange = (db: Db, { blockedTimeId, change }: Change): Promise<TakeBack | null> =>
  db.transaction().execute(async (transaction) => {
    const former = await getStored(transaction, blockedTimeId);
    const times = changeTimes(timesOf(former), change);
    if (!times) return null;
    const write = (within: Db, values: typeof former) =>
      within
        .updateTable('member_blocked_times')
        .set({ ...values, updated_at: new Date().toISOString() })
        .where('id', '=', blockedTimeId)
        .execute();
    const changed = {
      starts_at: times.startDate.toISOString(),
      ends_at: times.endDate.toISOString(),
      start_date: null,
      end_date: null,
    };
    await write(transaction, changed);
    return () =>
      db.transaction().execute(async (later) => {
        const stored = timesOf(await getStored(later, blockedTimeId));
        if (!isSameTimes(stored, times)) throw new UserFacingError(CHANGED_SINCE_ERROR);
        await write(later, former);
      });
  });

export const deleteBlockedTime = async (db: Db, id: string): Promise<void> => {
  await db.deleteFrom('member_blocked_times').where('id', '=', id).execute();
};
