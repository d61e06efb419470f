import { listOrNull } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import { APPOINTMENT_STATUSES, isStatusFilterActive } from '#/records/appointments/appointmentStatus';
import { normalizeBlockedPeriods } from './blockedPeriods';
import { type AppointmentFilters, defaultFormValues } from './calendarFilters';

/** The filters that the drawer edits, and those that it only clears. All others have pills or switches of their own. */
export const toFormValues = ({
  patientProfileIds,
  treatmentTypeIds,
  assignedOrganizationMemberIds,
  assignedChairIds,
  includeCanceled,
  statuses,
  showCompletedTasks,
  showIncompleteTasks,
  blockedPeriods,
}: AppointmentFilters) => ({
  patientProfileIds,
  treatmentTypeIds,
  assignedOrganizationMemberIds,
  assignedChairIds,
  includeCanceled,
  // If the field listed all statuses, they would look like a choice.
  statuses: isStatusFilterActive(statuses) ? statuses : null,
  showCompletedTasks,
  showIncompleteTasks,
  blockedPeriods,
});

export type FilterFormValues = ReturnType<typeof toFormValues>;

export const EMPTY_FORM = toFormValues(defaultFormValues);

export const fromFormValues = (values: Partial<FilterFormValues>): Partial<AppointmentFilters> => {
  const { statuses, blockedPeriods, ...others } = { ...EMPTY_FORM, ...values };
  return {
    ...others,
    patientProfileIds: listOrNull(others.patientProfileIds),
    treatmentTypeIds: listOrNull(others.treatmentTypeIds),
    assignedOrganizationMemberIds: listOrNull(others.assignedOrganizationMemberIds),
    assignedChairIds: listOrNull(others.assignedChairIds),
    statuses: listOrNull(APPOINTMENT_STATUSES.filter((status) => statuses?.includes(status))) ?? [
      ...APPOINTMENT_STATUSES,
    ],
    blockedPeriods: normalizeBlockedPeriods(blockedPeriods),
  };
};

/** Whether a filter of the drawer is set. */
export const isDrawerFilterActive = (filters: AppointmentFilters) => {
  const { includeCanceled, showCompletedTasks, showIncompleteTasks, ...lists } = toFormValues(filters);
  return !includeCanceled || !showCompletedTasks || !showIncompleteTasks || hasActiveFilters(lists);
};
