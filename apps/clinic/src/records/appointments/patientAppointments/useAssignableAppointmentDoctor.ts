import type { Ability } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';

const ADD_FOR_OTHERS: Ability = { on: 'non_own_appointments', action: 'add' };

/** The doctor whom a new appointment may name from the start: the viewer, or whoever they may book for. */
export const useAssignableAppointmentDoctor = (memberId: string | null | undefined): string | null => {
  const viewer = usePermissionChecker()?.memberId;
  const { ok: canAddForOthers } = useCan(ADD_FOR_OTHERS);
  return memberId && (memberId === viewer || canAddForOthers) ? memberId : null;
};
