/*
 * Turns database rows into what the scheduling rules read: moments in milliseconds instead of
 * text, and one shape for each kind of busy time. `useSchedulingContext` sends the booked rows
 * through `sortBookedTimes` together with the memberships, and each external event through
 * `toExternalEvent`.
 */
import type { StoredRow } from '@quorvelane/domain/tables';
import { dayBounds } from '#/records/schedules/openWindows';
import type { SchedulingBlockedTime } from '#/records/schedules/weeklyHours';
import type { SchedulingAppointment, SchedulingExternalEvent } from '../schedulingContext';

const momentOf = (text: string | null) => Date.parse(text ?? '');

type ExternalEventRow = Pick<
  StoredRow<'external_calendar_events'>,
  'id' | 'starts_at' | 'ends_at' | 'start_date' | 'end_date' | 'is_all_day' | 'user_busy_status'
>;

export const toExternalEvent = (row: ExternalEventRow, timeZone: string): SchedulingExternalEvent => {
  const { id, start_date: first, end_date: next } = row;
  // Whole days are placed by their dates in the clinic's zone, and `end_date` is exclusive: an
  // event from the 22nd to the 23rd ends when the 23rd begins. If a date is lacking, the stored
  // moments are used.
  const isAllDay = row.is_all_day === 1 && first !== null && next !== null;
  return {
    id,
    startsAt: isAllDay ? dayBounds(first, timeZone).start : momentOf(row.starts_at),
    endsAt: isAllDay ? dayBounds(next, timeZone).start : momentOf(row.ends_at),
    busy: row.user_busy_status !== 'available',
  };
};

type BookedTimeRow = Pick<
  StoredRow<'patient_appointments'>,
  'id' | 'starts_at' | 'ends_at' | 'patient_profile_id' | 'assigned_organization_member_id' | 'assigned_chair_id'
> & { organization_id: string | null };

export type MembershipRow = Pick<StoredRow<'user_organization_associations'>, 'id' | 'user_id' | 'organization_id'>;

type Options = {
  booked: readonly BookedTimeRow[];
  memberships: readonly MembershipRow[];
  organizationId: string;
  doctorId: string | null;
};

/**
 * Separates the clinic's own appointments from those that its doctor has in other clinics. Of these only the time is
 * kept, as an absence of the doctor.
 */
export const sortBookedTimes = ({ booked, memberships, organizationId, doctorId }: Options) => {
  const appointments: SchedulingAppointment[] = [];
  const elsewhere: SchedulingBlockedTime[] = [];
  const membershipOf = new Map(memberships.map((membership) => [membership.id, membership]));
  const doctorUserId = membershipOf.get(doctorId ?? '')?.user_id;
  for (const row of booked) {
    const assigned = membershipOf.get(row.assigned_organization_member_id ?? '');
    const times = { id: row.id, startsAt: momentOf(row.starts_at), endsAt: momentOf(row.ends_at) };
    // The patient's clinic decides, and the assigned member's only if that is null.
    if ((row.organization_id ?? assigned?.organization_id) === organizationId) {
      // `canceledAt` can be null for all, as the query leaves cancelled appointments out.
      appointments.push({
        ...times,
        canceledAt: null,
        patientId: row.patient_profile_id,
        doctorId: row.assigned_organization_member_id,
        chairId: row.assigned_chair_id,
      });
    } else if (doctorUserId && assigned?.user_id === doctorUserId) {
      // Filed under the doctor's membership in this clinic, not the one in the row: work of
      // `lina-there` blocks `lina`.
      elsewhere.push({ ...times, memberId: doctorId, isAllDay: false, reason: null });
    }
  }
  return { appointments, elsewhere };
};
