import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';
import { type AppointmentStatus, normalizedStatusExpr } from '../appointmentStatus';
import { APPOINTMENT_GONE_ERROR } from './appointmentGoneError';
import { writeStatus } from './writeStatus';

type Options = {
  appointmentId: string;
  toStatus: AppointmentStatus;
  reason?: string | null;
  /** The membership of whoever changes it. */
  changedByMemberId?: string | null;
};

/** Changes the status, which also cancels or restores. The former one is read here: a shown one may be outdated. */
export const submitAppointmentStatusChange = async (
  db: Kysely<ClinicDatabase>,
  { appointmentId, toStatus, reason = null, changedByMemberId = null }: Options,
): Promise<void> =>
  db.transaction().execute(async (transaction) => {
    const stored = await transaction
      .selectFrom('patient_appointments')
      .select(normalizedStatusExpr('patient_appointments').as('status'))
      .where('id', '=', appointmentId)
      .executeTakeFirst();
    if (!stored) throw new UserFacingError(APPOINTMENT_GONE_ERROR);
    if (stored.status === toStatus) return;
    await writeStatus(transaction, {
      appointmentId,
      from: stored.status,
      to: toStatus,
      reason,
      changedByMemberId,
    });
  });
