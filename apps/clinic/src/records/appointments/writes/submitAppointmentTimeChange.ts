/*
 * Changes an appointment's times in one transaction and hands back a function that undoes it. The
 * stored times and status are read first, the change is applied to them, and a resize is checked
 * against the length limit before anything is written. The status is reconciled after the times
 * are stored. The undo closes over both the former and the new values, and runs later in a
 * transaction of its own, because the first one has ended by then.
 */
import { LONGEST_APPOINTMENT_MS } from '@quorvelane/domain/longestAppointment';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import {
  CHANGED_SINCE_ERROR,
  changeTimes,
  isSameTimes,
  type TakeBack,
  type TimeChange,
  type Times,
} from '#/records/schedules/timeChange';
import { UserFacingError } from '#/utils/UserFacingError';
import { normalizedStatusExpr } from '../appointmentStatus';
import { TOO_LONG_ERROR } from '../longestTimes';
import { APPOINTMENT_GONE_ERROR } from './appointmentGoneError';
import { reconcileAppointmentStatusForTimeChange } from './reconcileAppointmentStatusForTimeChange';
import { writeStatus } from './writeStatus';

type Options = {
  appointmentId: string;
  change: TimeChange;
  /** The membership of whoever changes it. */
  changedByMemberId?: string | null;
};

/**
 * Shared by the change and its undo, so both throw the same error once the appointment is gone. A
 * missing time becomes an Invalid Date; passing null to Date would give 1970 instead.
 */
const getStored = async (transaction: Kysely<ClinicDatabase>, appointmentId: string) => {
  const stored = await transaction
    .selectFrom('patient_appointments')
    .select(['starts_at', 'ends_at', normalizedStatusExpr('patient_appointments').as('status')])
    .where('id', '=', appointmentId)
    .executeTakeFirst();
  if (!stored) throw new UserFacingError(APPOINTMENT_GONE_ERROR);
  const { starts_at, ends_at, status } = stored;
  return { startDate: new Date(starts_at ?? ''), endDate: new Date(ends_at ?? ''), status };
};

/**
 * Returns the very strings it stored, so that the reconciliation judges the window now in the row.
 */
const writeTimes = async (transaction: Kysely<ClinicDatabase>, appointmentId: string, times: Times) => {
  const newWindow = { starts_at: times.startDate.toISOString(), ends_at: times.endDate.toISOString() };
  await transaction
    .updateTable('patient_appointments')
    .set({ ...newWindow, updated_at: new Date().toISOString() })
    .where('id', '=', appointmentId)
    .execute();
  return newWindow;
};

/**
 * Moves or resizes an appointment, starting from its stored times. Returns how to undo that; null if nothing changed.
 */
export const submitAppointmentTimeChange = (
  db: Kysely<ClinicDatabase>,
  { appointmentId, change, changedByMemberId = null }: Options,
): Promise<TakeBack | null> =>
  db.transaction().execute(async (transaction) => {
    const former = await getStored(transaction, appointmentId);
    const times = changeTimes(former, change);
    if (!times) return null;
    // Moving is always allowed: it makes an appointment longer only by an hour that the clocks go back.
    if (change.part !== 'all' && times.endDate.getTime() - times.startDate.getTime() > LONGEST_APPOINTMENT_MS) {
      throw new UserFacingError(TOO_LONG_ERROR);
    }
    const newWindow = await writeTimes(transaction, appointmentId, times);
    // The status after the move is kept for the undo, which needs it to tell its own change from a
    // later one.
    const status = await reconcileAppointmentStatusForTimeChange(transaction, {
      appointmentId,
      newWindow,
      changedByMemberId,
    });
    return () =>
      db.transaction().execute(async (later) => {
        const stored = await getStored(later, appointmentId);
        // If the times were changed again in the meantime, the undo stops here, before it could
        // overwrite them.
        if (!isSameTimes(stored, times)) throw new UserFacingError(CHANGED_SINCE_ERROR);
        await writeTimes(later, appointmentId, former);
        // The status goes back only if the move changed it and nobody has changed it since. If the
        // move turned it into "scheduled" and someone then cancelled the appointment, the times go
        // back but the cancellation stays.
        if (stored.status !== status || status === former.status) return;
        await writeStatus(later, { appointmentId, from: status, to: former.status, reason: null, changedByMemberId });
      });
  });
