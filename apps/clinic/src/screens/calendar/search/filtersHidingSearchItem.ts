/*
 * Works out which calendar filters have to change before a search result can be seen in the
 * calendar. The last function chooses a check by the row's kind: appointments are compared with
 * the filters themselves, tasks with the filters and their scope, blocked times and events with
 * scopes alone. A check returns a patch with just the keys to change, or null if the item is
 * already shown. Nothing is applied here.
 */
import {
  APPOINTMENT_STATUSES,
  type AppointmentStatus,
  isStatusFilterActive,
} from '#/records/appointments/appointmentStatus';
import type { AppointmentFilters } from '../filters/calendarFilters';
import type { BlockedPeriodsScope, CalendarScope, CalendarScopes, TaskScope } from '../filters/calendarScopes';
import type { CalendarItemKind } from '../items/calendarItemKinds';
import type { CalendarSearchRow } from './CalendarSearchRow';

/** The changes of the filters that show an item. */
export type FilterPatch = Partial<AppointmentFilters>;

export const FILTERS_CLEARED_MESSAGE: Readonly<Record<CalendarItemKind, string>> = {
  appointment: 'عُدّلت التصفية لإظهار الموعد',
  task: 'عُدّلت التصفية لإظهار المهمة',
  blocked: 'عُدّلت التصفية لإظهار الفترة',
  event: 'عُدّلت التصفية لإظهار الحدث',
};

const anythingIn = (patch: FilterPatch) => (Object.keys(patch).length > 0 ? patch : null);

/** Whether a filter hides a value. Null among the chosen ones stands for items without any. */
const hidesValue = (chosen: readonly (string | null)[] | null, value: string | null) =>
  Boolean(chosen?.length) && !chosen?.includes(value);

/**
 * With an active status filter only `statuses` counts, and `includeCanceled` isn't looked at.
 * Otherwise a cancelled appointment is hidden unless `includeCanceled` is set.
 */
const statusPatch = ({ statuses, includeCanceled }: AppointmentFilters, row: CalendarSearchRow): FilterPatch => {
  if (isStatusFilterActive(statuses)) {
    // A missing status counts as scheduled. If the row's status isn't among the chosen ones, the
    // patch chooses all statuses, not just this one in addition.
    const isShown = statuses.includes((row.status ?? 'scheduled') as AppointmentStatus);
    return isShown ? {} : { statuses: [...APPOINTMENT_STATUSES] };
  }
  return row.canceled_at && !includeCanceled ? { includeCanceled: true } : {};
};

/**
 * Spreading `false` adds no key, so a filter that doesn't hide the row stays out of the patch. If
 * the chosen chairs are `['c3']`, a row in `c13` gives `{ assignedChairIds: null }`; with `['c3',
 * null]`, a row without a chair is shown.
 */
export const filtersHidingAppointment = (filters: AppointmentFilters, row: CalendarSearchRow): FilterPatch | null => {
  const { patientProfileIds, treatmentTypeIds, assignedOrganizationMemberIds, assignedChairIds } = filters;
  return anythingIn({
    ...(filters.appointments === 'none' && { appointments: 'all' }),
    ...statusPatch(filters, row),
    ...(hidesValue(patientProfileIds, row.patient_profile_id) && { patientProfileIds: null }),
    ...(hidesValue(treatmentTypeIds, row.treatment_id && row.treatment_type_id) && { treatmentTypeIds: null }),
    ...(hidesValue(assignedOrganizationMemberIds, row.assigned_organization_member_id) && {
      assignedOrganizationMemberIds: null,
    }),
    ...(hidesValue(assignedChairIds, row.assigned_chair_id) && { assignedChairIds: null }),
  });
};

const EVERYBODYS_TASKS: FilterPatch = { taskMine: false, taskUnassigned: false, taskRoles: null, taskMembers: null };

/**
 * If the scope names somebody, the task is hidden when its assignee isn't included: ids `['a']`
 * hide a task of `b`, and also one of nobody unless `includeUnassigned` is set.
 */
const hidesAssignee = (filters: AppointmentFilters, scope: TaskScope, memberId: string | null) => {
  const ids = scope.ids.filter(Boolean);
  const isFound = memberId ? ids.includes(memberId) : scope.includeUnassigned;
  if (ids.length > 0 || scope.includeUnassigned) return !isFound;
  // An empty scope: nobody has the chosen role, or the members weren't read.
  const { taskMine, taskUnassigned, taskRoles, taskMembers } = filters;
  return scope.hidden && (taskMine || taskUnassigned || Boolean(taskRoles?.length || taskMembers?.length));
};

export const filtersHidingTask = (
  filters: AppointmentFilters,
  row: CalendarSearchRow,
  scope: TaskScope,
): FilterPatch | null =>
  anythingIn({
    ...((filters.tasks === 'none' || scope.hidden) && { tasks: 'all' }),
    ...(!row.completed_at && !filters.showIncompleteTasks && { showIncompleteTasks: true }),
    ...(row.completed_at && !filters.showCompletedTasks && { showCompletedTasks: true }),
    ...(hidesAssignee(filters, scope, row.assigned_organization_member_id) && EVERYBODYS_TASKS),
  });

export const filtersHidingBlockedTime = (
  { assigned_organization_member_id: memberId }: CalendarSearchRow,
  { hidden, memberIds, includeOrgWide }: BlockedPeriodsScope,
): FilterPatch | null => {
  // Null `memberIds` lets all members' times and closures through. Otherwise a time without a
  // member depends on `includeOrgWide`.
  const isShown = !hidden && (memberIds === null || (memberId ? memberIds.includes(memberId) : includeOrgWide));
  return isShown ? null : { blockedPeriods: [] };
};

export const filtersHidingEvent = (
  { member_user_id: userId, calendar_id }: CalendarSearchRow,
  { viewerUserId, own, members }: CalendarScope,
): FilterPatch | null => {
  // The viewer's own events are judged by calendar, those of others by person. Without a
  // `viewerUserId`, all events are judged by person.
  if (viewerUserId && userId === viewerUserId) {
    return own === null || own.includes(calendar_id ?? '') ? null : { ownCalendars: [] };
  }
  // In a scope, null means no restriction, while an empty list shows nobody's events.
  return members === null || members.includes(userId ?? '') ? null : { memberCalendars: [] };
};

/** The changes of the filters that show a search result; null if none of them hides it. */
export const filtersHidingSearchItem = (
  filters: AppointmentFilters,
  row: CalendarSearchRow,
  { taskScope, blockedScope, calendarScope }: CalendarScopes,
): FilterPatch | null => {
  switch (row.item_type) {
    case 'appointment':
      return filtersHidingAppointment(filters, row);
    case 'task':
      return filtersHidingTask(filters, row, taskScope);
    case 'blocked':
      return filtersHidingBlockedTime(row, blockedScope);
    case 'event':
      return filtersHidingEvent(row, calendarScope);
  }
};
