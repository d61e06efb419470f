/*
 * Saves an appointment: without an existing id it inserts one row, with an id it updates that row.
 * The update runs in a transaction that reads the stored times first, writes the changes, then
 * compares the two. Only a changed start or end goes on to the status reconciliation, which uses
 * the same transaction, so new times and a new status are stored together or not at all.
 */
import type { ClinicDatabase, StoredRow } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { storedColumns } from '#/library/data/storedColumns';
import { createId } from '#/utils/createId';
import { UserFacingError } from '#/utils/UserFacingError';
import { APPOINTMENT_COLUMNS, type AppointmentValues } from '../form/appointmentValues';
import { APPOINTMENT_GONE_ERROR } from './appointmentGoneError';
import { reconcileAppointmentStatusForTimeChange } from './reconcileAppointmentStatusForTimeChange';

type Options = {
  /** In an edit, missing columns stay as they are. Start and end must come together. */
  appointmentValues: Partial<AppointmentValues>;
  /** Absent for a new appointment. */
  existingId?: string | null;
  /** The membership of whoever saves it. */
  changedByMemberId?: string | null;
};

/**
 * Compares moments, not text: 09:00Z and 12:00+03:00 on the same day are equal. A null on either
 * side counts as different, so giving times to an appointment without any is treated as a move.
 */
const isSameInstant = (one: string | null, other: string | null): boolean =>
  !!one && !!other && Date.parse(one) === Date.parse(other);

/** Books an appointment, or edits one. An edit changes neither status nor cancellation, unless it moves it. */
export const submitAppointment = async (
  db: Kysely<ClinicDatabase>,
  { appointmentValues, existingId, changedByMemberId = null }: Options,
): Promise<{ appointmentId: string }> => {
  const now = new Date().toISOString();
  // The converted columns are spread last, so they replace the raw form values of the same name.
  const values = { ...appointmentValues, ...storedColumns(APPOINTMENT_COLUMNS, appointmentValues), updated_at: now };
  if (!existingId) {
    const appointmentId = createId();
    await db
      .insertInto('patient_appointments')
      .values({ ...values, id: appointmentId, created_at: now } as StoredRow<'patient_appointments'>)
      .execute();
    return { appointmentId };
  }

  // The insert above keeps a given status, but an edit drops it here, so the row's own status
  // stays in place for the reconciliation to read.
  const { status: _, canceled_at: __, ...changes } = values;
  await db.transaction().execute(async (transaction) => {
    const stored = await transaction
      .selectFrom('patient_appointments')
      .select(['starts_at', 'ends_at'])
      .where('id', '=', existingId)
      .executeTakeFirst();
    if (!stored) throw new UserFacingError(APPOINTMENT_GONE_ERROR);
    await transaction.updateTable('patient_appointments').set(changes).where('id', '=', existingId).execute();
    const { starts_at, ends_at } = changes;
    if (!starts_at || !ends_at) return;
    if (isSameInstant(starts_at, stored.starts_at) && isSameInstant(ends_at, stored.ends_at)) return;
    await reconcileAppointmentStatusForTimeChange(transaction, {
      appointmentId: existingId,
      newWindow: { starts_at, ends_at },
      changedByMemberId,
    });
  });
  return { appointmentId: existingId };
};
