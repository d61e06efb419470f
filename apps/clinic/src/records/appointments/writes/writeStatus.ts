/*
 * Updates the appointment row and then inserts a history event, both with the same timestamp. The
 * two statements open no transaction themselves, so the caller must pass one for them to succeed
 * or fail together.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { createId } from '#/utils/createId';
import type { AppointmentStatus } from '../appointmentStatus';

type StatusChange = {
  appointmentId: string;
  /**
   * Recorded as given, without a check against the row, so callers read it in the same
   * transaction.
   */
  from: AppointmentStatus;
  to: AppointmentStatus;
  reason: string | null;
  changedByMemberId: string | null;
};

/** Stores an appointment's new status, and adds the change to its history. */
export const writeStatus = async (
  transaction: Kysely<ClinicDatabase>,
  { appointmentId, from, to, reason, changedByMemberId }: StatusChange,
): Promise<void> => {
  const now = new Date().toISOString();
  // Any status other than "cancelled" clears canceled_at, which is how an appointment is restored.
  await transaction
    .updateTable('patient_appointments')
    .set({ status: to, canceled_at: to === 'cancelled' ? now : null, updated_at: now })
    .where('id', '=', appointmentId)
    .execute();
  await transaction
    .insertInto('patient_appointment_status_events')
    .values({
      id: createId(),
      patient_appointment_id: appointmentId,
      from_status: from,
      to_status: to,
      reason,
      changed_by_member_id: changedByMemberId,
      created_at: now,
    })
    .execute();
};
