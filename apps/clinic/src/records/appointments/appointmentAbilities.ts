import type { Ability } from '@quorvelane/domain/permissions';

/** Opens the form of a new appointment. Whether it may be for the chosen doctor is checked on saving. */
export const ADD_APPOINTMENTS: Ability = { on: 'appointments', action: 'add_any' };

type MemberId = string | null | undefined;

/** The right that an action on an appointment needs. An appointment is a member's own if they are its doctor. */
export const appointmentAbilityFor = (
  action: 'add' | 'edit' | 'cancel_or_restore' | 'delete',
  doctorId: MemberId,
  viewerId: MemberId,
): Ability => ({ on: doctorId && doctorId === viewerId ? 'own_appointments' : 'non_own_appointments', action });

export const appointmentEditAbilityFor = (doctorId: MemberId, viewerId: MemberId): Ability =>
  appointmentAbilityFor('edit', doctorId, viewerId);

export const isArchivedPatientAppointment = ({
  patient_profile,
}: {
  patient_profile?: { archived_at?: string | null } | null;
}): boolean => !!patient_profile?.archived_at;
