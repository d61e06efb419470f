import { LONGEST_APPOINTMENT_MS } from '@quorvelane/domain/longestAppointment';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { changeTimes, type TimeChange } from '#/records/schedules/timeChange';
import { UserFacingError } from '#/utils/UserFacingError';
import { TOO_LONG_ERROR } from '../longestTimes';
import { APPOINTMENT_GONE_ERROR } from './appointmentGoneError';
import { reconcileAppointmentStatusForTimeChange } from './reconcileAppointmentStatusForTimeChange';

type Options = {
  appointmentId: string;
  change: TimeChange;
  /** The membership of whoever changes it. */
  changedByMemberId?: string | null;
};

/** Moves an appointment, or makes it longer or shorter, from where it is stored by now. */
export const submitAppointmentTimeChange = (
  db: Kysely<ClinicDatabase>,
  { appointmentId, change, changedByMemberId = null }: Options,
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const stored = await transaction
      .selectFrom('patient_appointments')
      .select(['starts_at', 'ends_at'])
      .where('id', '=', appointmentId)
      .executeTakeFirst();
    if (!stored) throw new UserFacingError(APPOINTMENT_GONE_ERROR);
    const [startDate, endDate] = [new Date(stored.starts_at ?? ''), new Date(stored.ends_at ?? '')];
    const times = changeTimes({ startDate, endDate }, change);
    if (!times) return;
    // One that is only moved is as long as before, though an hour may be missing in the night between.
    if (change.part !== 'all' && times.endDate.getTime() - times.startDate.getTime() > LONGEST_APPOINTMENT_MS) {
      throw new UserFacingError(TOO_LONG_ERROR);
    }
    const newWindow = { starts_at: times.startDate.toISOString(), ends_at: times.endDate.toISOString() };
    await transaction
      .updateTable('patient_appointments')
      .set({ ...newWindow, updated_at: new Date().toISOString() })
      .where('id', '=', appointmentId)
      .execute();
    await reconcileAppointmentStatusForTimeChange(transaction, { appointmentId, newWindow, changedByMemberId });
  });
