import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import {
  type AppointmentStatus,
  type AppointmentWindow,
  normalizedStatusExpr,
  reconcileStatusForTimeChange,
} from '../appointmentStatus';
import { writeStatus } from './writeStatus';

type Options = {
  appointmentId: string;
  newWindow: AppointmentWindow;
  now?: Date;
  changedByMemberId?: string | null;
};

/**
 * Makes a moved appointment "scheduled" again if its new time contradicts its status. Call it within the transaction
 * that moves the appointment. It returns the status afterwards, or null if there is no such appointment.
 */
export const reconcileAppointmentStatusForTimeChange = async (
  transaction: Kysely<ClinicDatabase>,
  { appointmentId, newWindow, now = new Date(), changedByMemberId = null }: Options,
): Promise<AppointmentStatus | null> => {
  const stored = await transaction
    .selectFrom('patient_appointments')
    .select(normalizedStatusExpr('patient_appointments').as('status'))
    .where('id', '=', appointmentId)
    .executeTakeFirst();
  if (!stored) return null;
  const next = reconcileStatusForTimeChange(stored.status, newWindow, now);
  if (next !== stored.status) {
    await writeStatus(transaction, {
      appointmentId,
      from: stored.status,
      to: next,
      reason: null,
      changedByMemberId,
    });
  }
  return next;
};
