import { useEffect, useLayoutEffect } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { ADD_APPOINTMENTS, appointmentAbilityFor } from '#/records/appointments/appointmentAbilities';
import { useTasksPermissions } from '#/records/tasks/tasksPermissions';
import { forgetCalendarForms } from './calendarForms';
import { calendarRights$, NO_RIGHTS } from './calendarRights';

const BLOCK_OTHERS = appointmentAbilityFor('add', null, null);

/** Tells all parts of the calendar what the viewer may do, for as long as its screen stands. */
export const usePublishCalendarState = () => {
  const { organizationId } = useNullableOrganization();
  const isMember = usePermissionChecker() !== null;
  const tasks = useTasksPermissions();
  const { ok: canAddAppointments } = useCan(ADD_APPOINTMENTS);
  const { ok: canBlockOthers } = useCan(BLOCK_OTHERS);
  useLayoutEffect(() => {
    if (!isMember) return;
    calendarRights$.set({
      canAddAppointments,
      canAddTasks: tasks.canAddAny,
      // The server asks the same of both.
      canAddBlockedTimes: canAddAppointments,
      canBlockOthers,
      tasks,
    });
    return () => calendarRights$.set(NO_RIGHTS);
  }, [isMember, canAddAppointments, canBlockOthers, tasks]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: they hold what belongs to the clinic that was open
  useEffect(() => forgetCalendarForms, [organizationId]);
};
