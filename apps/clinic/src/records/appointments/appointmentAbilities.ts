import type { Ability } from '@quorvelane/domain/permissions';

/** Whose they are is asked when one is saved. */
export const ADD_APPOINTMENTS: Ability = { on: 'appointments', action: 'add_any' };

type MemberId = string | null | undefined;

/** What a member needs for an appointment: it is their own when its doctor is they. */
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
