import { useEffect, useLayoutEffect } from 'react';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { ADD_APPOINTMENTS, appointmentAbilityFor } from '#/records/appointments/appointmentAbilities';
import { useTasksPermissions } from '#/records/tasks/tasksPermissions';
import { forgetCalendarForms } from './calendarForms';
import { calendarRights$, NO_RIGHTS } from './calendarRights';

const BLOCK_OTHERS = appointmentAbilityFor('add', null, null);

/** Publishes the viewer's rights in `calendarRights$` while the calendar's screen is mounted. */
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
      // The server demands the same right for both.
      canAddBlockedTimes: canAddAppointments,
      canBlockOthers,
      tasks,
    });
    return () => calendarRights$.set(NO_RIGHTS);
  }, [isMember, canAddAppointments, canBlockOthers, tasks]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the forms hold records of the former clinic
  useEffect(() => forgetCalendarForms, [organizationId]);
};
