import { listOrNull, RESET_VALUE } from '#/library/lists/selections';
import { hasActiveFilters } from '#/library/lists/urlState/hasActiveFilters';
import { APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import { assigneeSelectionKeys, ROLE_KEY_PREFIX } from '#/records/tasks/filters/assigneeSelection';
import { isAssigneeFilterEmpty } from '#/records/tasks/filters/taskAssignees';
import { type AppointmentFilters, taskAssigneeFiltersOf } from './calendarFilters';
import type { CalendarVisibility } from './calendarScopes';

/** The filter that a pill belongs to. The pill's value consists of it, a dot, and the chosen key. */
export const AXIS = {
  doctor: 'doctor',
  chair: 'chair',
  status: 'status',
  taskCompletion: 'taskc',
  taskScope: 'tscope',
  blocked: 'blocked',
  memberCalendar: 'calmember',
} as const;
type Axis = (typeof AXIS)[keyof typeof AXIS];

export const ALL_KEY = 'all';
/** Stands for appointments without a doctor or chair. */
export const NULL_KEY = '__null__';
/** Among the doctors' pills: hides all appointments. */
export const NO_APPOINTMENTS_KEY = 'none';
export const SHOW_ALL_KEY = '__show_all__';
export const HIDE_ALL_KEY = '__hide_all__';

export const pillValue = (axis: Axis, key: string | null) => `${axis}.${key ?? NULL_KEY}`;

/** Splits a pill's value at the first dot: the key may contain others. */
export const splitValue = (value: string) => {
  const [axis = '', ...key] = value.split('.');
  return { axis, key: key.join('.') };
};

export const taskCompletionKey = ({ tasks, showCompletedTasks, showIncompleteTasks }: AppointmentFilters) => {
  if (tasks === 'none') return 'none';
  if (showCompletedTasks === showIncompleteTasks) return ALL_KEY;
  return showCompletedTasks ? 'completed' : 'incomplete';
};

/** Whether the "all" pill has nothing to clear. It doesn't change the choice of external calendars. */
export const isQuickFilterDefault = (filters: AppointmentFilters) => {
  const { assignedOrganizationMemberIds, assignedChairIds, blockedPeriods, patientProfileIds, treatmentTypeIds } =
    filters;
  return (
    !hasActiveFilters({
      assignedOrganizationMemberIds,
      assignedChairIds,
      blockedPeriods,
      patientProfileIds,
      treatmentTypeIds,
    }) &&
    filters.statuses.length === APPOINTMENT_STATUSES.length &&
    filters.appointments !== 'none' &&
    taskCompletionKey(filters) === ALL_KEY &&
    isAssigneeFilterEmpty(taskAssigneeFiltersOf(filters))
  );
};

/** The colleagues who share calendars, as user ids, and those of each role. */
export type MemberCalendars = { userIds: readonly string[]; byRole: ReadonlyMap<string, readonly string[]> };

const shownCalendarKeys = ({ userIds, byRole }: MemberCalendars, hiddenIds: readonly string[]) => {
  const isShown = (userId: string) => !hiddenIds.includes(userId);
  const shown = userIds.filter(isShown);
  if (userIds.length === 0) return [];
  if (shown.length === userIds.length) return [...shown, SHOW_ALL_KEY];
  if (shown.length === 0) return [HIDE_ALL_KEY];
  const roles = [...byRole].filter(([, ids]) => ids.length > 0 && ids.every(isShown));
  return [...shown, ...roles.map(([role]) => ROLE_KEY_PREFIX + role)];
};

/** The values of all chosen pills. */
export const selectedValuesOf = (
  filters: AppointmentFilters,
  { hiddenRemoteCalendarUserIds }: CalendarVisibility,
  memberCalendars: MemberCalendars,
): string[] => {
  const values = (axis: Axis, keys: readonly (string | null)[] | null) =>
    (listOrNull(keys) ?? [ALL_KEY]).map((key) => pillValue(axis, key));
  const { appointments, assignedOrganizationMemberIds: doctors, statuses } = filters;
  return [
    ...(isQuickFilterDefault(filters) ? [RESET_VALUE] : []),
    ...values(AXIS.doctor, appointments === 'none' ? [NO_APPOINTMENTS_KEY] : doctors),
    ...values(AXIS.chair, filters.assignedChairIds),
    ...values(AXIS.status, statuses.length === APPOINTMENT_STATUSES.length ? null : statuses),
    pillValue(AXIS.taskCompletion, taskCompletionKey(filters)),
    ...values(AXIS.taskScope, assigneeSelectionKeys(taskAssigneeFiltersOf(filters))),
    ...values(AXIS.blocked, filters.blockedPeriods),
    ...shownCalendarKeys(memberCalendars, hiddenRemoteCalendarUserIds).map((key) =>
      pillValue(AXIS.memberCalendar, key),
    ),
  ];
};
