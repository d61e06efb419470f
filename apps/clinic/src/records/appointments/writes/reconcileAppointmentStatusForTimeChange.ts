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
 * Makes an appointment that is moved "scheduled" again if its new time contradicts what was said of it. For the
 * transaction that moves it; what it returns is the status afterwards, or null when there is no such appointment.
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
